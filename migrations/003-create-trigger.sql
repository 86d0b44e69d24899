CREATE TRIGGER DeleteHistoryWithDocument AFTER DELETE ON Document
BEGIN
  DELETE FROM DocumentHistory WHERE documentId = OLD.id;
END;
