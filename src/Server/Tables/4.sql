-- To find out whether a name is taken.
CREATE INDEX accountByName ON account (name);
