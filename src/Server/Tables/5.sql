-- What players of each variant did in a day; it was kept by device before.
DROP TABLE event;
CREATE TABLE event (
    day INTEGER, experiment TEXT, variant TEXT, name TEXT, version TEXT, count INTEGER NOT NULL,
    PRIMARY KEY (day, experiment, variant, name, version)) WITHOUT ROWID;
ALTER TABLE account DROP COLUMN advertising;
