-- As which push it goes out, which says what it opens.
alter table decision_notices add column type text not null default 'cofra';
