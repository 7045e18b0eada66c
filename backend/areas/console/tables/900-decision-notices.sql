-- What the staff have decided, until a push has told the person.
create table decision_notices (
  id bigint generated always as identity primary key,
  user_id uuid not null,
  title text not null,
  body text not null
);
