-- What one phone of a business has dealt with, the others needn't ask about.
alter table brovik_sublet_notifications add column resolved_at timestamptz;
