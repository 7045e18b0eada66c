-- Offers whose place a new one takes. It only passes by: nothing is stored here.
alter table brovik_sublet_offers add replaces text[];
