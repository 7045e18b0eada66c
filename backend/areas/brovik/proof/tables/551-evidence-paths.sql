-- Who asks for a film is looked up by its file.
create index brovik_transaction_evidence_path on brovik_transaction_evidence (storage_path);
