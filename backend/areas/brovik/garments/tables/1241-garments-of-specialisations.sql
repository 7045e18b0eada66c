-- All that businesses can name as their specialisation, as a garment or as another name of one.
insert into brovik_global_garments (
  id, name, slug, category, gender, region, country, aliases, search_terms, description, sort_order
)
select 'garment-' || slug, name, slug, category, gender, region, country,
  to_jsonb(string_to_array(aliases, ', ')), to_jsonb(string_to_array(terms, ', ')), description,
  (select max(sort_order) from brovik_global_garments) + 10 * row_number() over ()
from (
  select *, lower(regexp_replace(name, '[^A-Za-z]+', '-', 'g')) as slug
  from (values
    ('Aso Oke Outfit', 'Traditional', 'unisex', 'West Africa', 'Nigeria', 'Aso Oke Set', 'hand woven, yoruba, party', 'Native wear of hand-woven aso oke.'),
    ('Traditional Wedding Wear', 'Bridal', 'unisex', 'West Africa', 'Nigeria', 'Trad Outfit', 'wedding, bride, groom, engagement', 'Native wear for the couple and their families.'),
    ('Reception Dress', 'Bridal', 'women', '', '', 'After Party Dress', 'wedding, bride, second dress', 'Lighter dress for the bride after the ceremony.'),
    ('Bridesmaid Dress', 'Bridal', 'women', '', '', 'Bridal Train Dress', 'wedding, aso ebi, train', 'Matching dress for the bridal train.'),
    ('Evening Gown', 'Dresses', 'women', '', '', 'Dinner Gown', 'party, dinner, long', 'Long gown for dinners and celebrations.'),
    ('Ball Gown', 'Dresses', 'women', '', '', 'Princess Gown', 'party, wide, pageant', 'Gown with a fitted top and a full skirt.'),
    ('Mermaid Gown', 'Dresses', 'women', '', '', 'Fishtail Gown', 'party, fitted, asoebi', 'Fitted gown that flares below the knee.'),
    ('Peplum Dress', 'Dresses', 'women', '', '', 'Peplum Gown', 'office, church, flare', 'Fitted dress with a flared frill at the waist.'),
    ('Tuxedo', 'English Wear', 'men', '', '', 'Dinner Suit, Dinner Jacket', 'wedding, groom, black tie', 'Suit with satin lapels for the evening.'),
    ('Clergy Wear', 'Uniforms', 'unisex', '', '', 'Cassock, Clergy Shirt', 'church, pastor, priest', 'Shirts, cassocks and robes for clergy.')
  ) listed (name, category, gender, region, country, aliases, terms, description)
) garment
on conflict (slug) do nothing;

update brovik_global_garments garment
set aliases = aliases || to_jsonb(other_name), updated_at = now()
from (values
  ('babban-riga', 'Babariga'),
  ('isiagu', 'Isi Agu'),
  ('skirt-and-blouse', 'Ankara Skirt and Blouse'),
  ('shirt', 'Corporate Shirt'),
  ('children-s-native-wear', 'Children Native Wear'),
  ('abaya', 'Islamic Dress'),
  ('jalabiya', 'Islamic Dress')
) known (named, other_name)
where slug = named;
