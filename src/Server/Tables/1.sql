-- Everything that the server keeps. Times are Unix seconds, days are counted since 1970.
CREATE TABLE IF NOT EXISTS account (
    uid INTEGER PRIMARY KEY, name TEXT NOT NULL, password BLOB NOT NULL, made INTEGER NOT NULL, locale TEXT, advertising TEXT,
    flagged INTEGER NOT NULL DEFAULT 0,
    gems INTEGER NOT NULL, coins INTEGER NOT NULL, tokens INTEGER NOT NULL, tokensAt INTEGER NOT NULL,
    coinsAdded INTEGER NOT NULL DEFAULT 0, coinsUsed INTEGER NOT NULL DEFAULT 0,  -- what the player's own record says
    winDrafts INTEGER NOT NULL DEFAULT 0, prizes INTEGER NOT NULL DEFAULT 0,
    adsDay INTEGER NOT NULL DEFAULT 0, adsSeen INTEGER NOT NULL DEFAULT 0,
    claimDay INTEGER NOT NULL DEFAULT 0, claims INTEGER NOT NULL DEFAULT 0,
    elo INTEGER NOT NULL, bestElo INTEGER NOT NULL, wins INTEGER NOT NULL DEFAULT 0, losses INTEGER NOT NULL DEFAULT 0,
    record TEXT NOT NULL DEFAULT '');
CREATE INDEX IF NOT EXISTS accountByElo ON account (elo DESC, uid);
CREATE TABLE IF NOT EXISTS session (
    token BLOB PRIMARY KEY, uid INTEGER NOT NULL REFERENCES account ON DELETE CASCADE, used INTEGER NOT NULL) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS sessionByUid ON session (uid);
-- One row a copy, in the order they came.
CREATE TABLE IF NOT EXISTS fighter (id INTEGER PRIMARY KEY, uid INTEGER NOT NULL REFERENCES account ON DELETE CASCADE, name TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS fighterByUid ON fighter (uid);
CREATE TABLE IF NOT EXISTS skin (uid INTEGER REFERENCES account ON DELETE CASCADE, name TEXT, PRIMARY KEY (uid, name)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS item (
    uid INTEGER REFERENCES account ON DELETE CASCADE, name TEXT, count INTEGER NOT NULL, PRIMARY KEY (uid, name)) WITHOUT ROWID;
-- Bosses beaten for the first time, by mode.
CREATE TABLE IF NOT EXISTS boss (
    uid INTEGER REFERENCES account ON DELETE CASCADE, mode INTEGER, stage INTEGER, PRIMARY KEY (uid, mode, stage)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS match (
    id TEXT PRIMARY KEY, first INTEGER NOT NULL, second INTEGER,
    started INTEGER NOT NULL,                                                     -- or when the first report came
    firstSays INTEGER, secondSays INTEGER,                                        -- who won, in the eyes of each
    firstFighters TEXT NOT NULL DEFAULT '', secondFighters TEXT NOT NULL DEFAULT '',
    firstLeft INTEGER NOT NULL DEFAULT 0, secondLeft INTEGER NOT NULL DEFAULT 0,
    ended INTEGER, winner INTEGER, loser INTEGER, winnerChange INTEGER, loserChange INTEGER, winnerElo INTEGER, loserElo INTEGER,
    winnerTeam TEXT, loserTeam TEXT) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS matchByEnd ON match (ended);
CREATE TABLE IF NOT EXISTS fighterElo (
    uid INTEGER REFERENCES account ON DELETE CASCADE, name TEXT, elo INTEGER NOT NULL, PRIMARY KEY (uid, name)) WITHOUT ROWID;
-- Counts of what players do.
CREATE TABLE IF NOT EXISTS click (name TEXT PRIMARY KEY, count INTEGER NOT NULL) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS event (
    experiment TEXT, variant TEXT, name TEXT, version TEXT, device TEXT, count INTEGER NOT NULL, last INTEGER NOT NULL,
    PRIMARY KEY (experiment, variant, name, version, device)) WITHOUT ROWID;
