-- addition: what names look like. An older server changes them without a word here: so it says for which name it holds.
CREATE TABLE IF NOT EXISTS look (uid INTEGER PRIMARY KEY REFERENCES account ON DELETE CASCADE, name TEXT NOT NULL, look TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS lookByText ON look (look);
