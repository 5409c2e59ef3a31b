#pragma once
#include "engine/GCallback.h"
#include "host/chat/Timestamp.h"
#include <optional>
#include <string>
#include <vector>

namespace chat {

/// A document as it was read: no fields when there is none of that name.
struct Document {
    std::string id;
    Dynamic fields;
    bool hasPendingWrites = false; // ours, which the server hasn't stored yet

    bool exists() const { return fields.isObject(); }
};

/// Documents of one collection, in the order of a timestamp field.
struct Query {
    std::string collection, orderBy;
    bool descending = false;
    std::optional<Timestamp> greaterThan, endAt, endBefore, startAfter;
    int limit = 0, limitToLast = 0; // 0: all
};

/// A database of documents in the cloud, with a sign-in of its own. Names of documents and collections are joined by "/".
/// Answers come later, on the main thread, with the reason when something went wrong. Whoever runs the game installs one.
class CloudDatabase : public Object {
public:
    using Written = Callback<const std::string&>;
    using Read = Callback<const Document&, const std::string&>;
    using Found = Callback<const std::vector<Document>&, const std::string&>;

    static void install(Ref<CloudDatabase> database);
    static CloudDatabase* instance(); // null where there is none

    /// The moment at which the server stores the document, instead of a field's value.
    static Dynamic serverTimestamp() { return Dynamic::object({{"serverTimestamp", true}}); }

    GCallback0 onUserChanged;
    virtual std::string getCurrentUser() const = 0; // "" while nobody is signed in
    virtual void signInWithCustomToken(const std::string& token, const Written& done) = 0;
    virtual void signOut() = 0;

    virtual std::string makeId() = 0; // for a document
    virtual void write(const std::string& document, const Dynamic& fields, bool isMerged, const Written& done) = 0;
    virtual void read(const std::string& document, const Read& done) = 0;
    virtual void find(const Query& query, const Found& done) = 0;
    /// Told at once and after each change, until what these give is disposed.
    virtual Ref<Object> listen(const std::string& document, const Read& changed) = 0;
    virtual Ref<Object> listen(const Query& query, const Found& changed) = 0;
};

} // namespace chat
