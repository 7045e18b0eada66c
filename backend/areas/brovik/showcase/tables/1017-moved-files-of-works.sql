-- Phones choose the ids of files, so two businesses may have the same one.
alter table brovik_moved_files drop constraint brovik_moved_files_pkey, add primary key (work_id, known_id);

drop index brovik_moved_files_work;
