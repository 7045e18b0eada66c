-- Other people's phones load these texts whole.
alter table ov_presence add constraint "short texts"
  check (length(concat(status, call_status)) <= 100);

alter table ov_contact_requests add constraint "short texts"
  check (length(concat(firestore_doc_id, metadata)) <= 5000);
