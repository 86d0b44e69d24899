-- Large texts stand last in their tables: to read a column behind one, SQLite walks through it.

CREATE TABLE Document (
  id TEXT PRIMARY KEY NOT NULL,
  name TEXT NOT NULL,
  settings TEXT,
  createdDate INTEGER NOT NULL,
  updatedDate INTEGER NOT NULL,
  data TEXT NOT NULL
);

-- One row: the shape of the user's tree as JSON text, ids only.
CREATE TABLE DocumentTree (
  id TEXT PRIMARY KEY NOT NULL,
  data TEXT NOT NULL,
  createdDate INTEGER NOT NULL,
  updatedDate INTEGER NOT NULL
);

CREATE TABLE Directory (
  id TEXT PRIMARY KEY NOT NULL,
  name TEXT NOT NULL,
  collapsed INTEGER NOT NULL DEFAULT 0,
  createdDate INTEGER NOT NULL,
  updatedDate INTEGER NOT NULL
);

-- Texts that later saves replaced, with the updatedDate that the document had then.
CREATE TABLE DocumentHistory (
  id TEXT PRIMARY KEY NOT NULL,
  documentId TEXT NOT NULL,
  createdDate INTEGER NOT NULL,
  updatedDate INTEGER NOT NULL,
  data TEXT NOT NULL
);

CREATE INDEX DocumentHistoryByDocument ON DocumentHistory (documentId, updatedDate);

CREATE TABLE UserSetting (
  id TEXT PRIMARY KEY NOT NULL,
  key TEXT NOT NULL UNIQUE,
  value TEXT,
  createdDate INTEGER NOT NULL,
  updatedDate INTEGER NOT NULL
);
