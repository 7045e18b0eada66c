-- What kind of garment the work is for, as partners don't see the order itself.
alter table brovik_sublet_offers add garment_type text;
alter table brovik_sublets add garment_type text;
