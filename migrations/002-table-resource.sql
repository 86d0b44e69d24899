CREATE TABLE UserResource (
  id TEXT PRIMARY KEY NOT NULL,
  originalLink TEXT,
  "type" TEXT NOT NULL,
  createdDate INTEGER,
  updatedDate INTEGER,
  data BLOB NOT NULL
);
