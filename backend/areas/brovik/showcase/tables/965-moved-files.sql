-- Files of works that are no longer shown, under the id that others have known and the one they have now.
create table brovik_moved_files (
  known_id text primary key,
  id text not null,
  work_id text not null references brovik_catalog on delete cascade
);

create index brovik_moved_files_work on brovik_moved_files (work_id);
