-- addition: what names look like. Older servers change names without updating this table, so each row has the name for which it holds.
CREATE TABLE IF NOT EXISTS look (uid INTEGER PRIMARY KEY REFERENCES account ON DELETE CASCADE, name TEXT NOT NULL, look TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS lookByText ON look (look);
