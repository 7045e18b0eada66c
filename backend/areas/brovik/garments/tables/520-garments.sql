-- The garments and fabrics that all businesses and clients choose from.
create table brovik_global_garments (
  id text primary key,
  name text not null,
  slug text not null unique,
  description text not null default '',
  category text not null default '',
  gender text not null default '',
  region text not null default '',
  country text not null default '',
  culture text not null default '',
  aliases jsonb not null default '[]',
  countries jsonb not null default '[]',
  cultures jsonb not null default '[]',
  tags jsonb not null default '[]',
  search_terms jsonb not null default '[]',
  image_uri text,
  status text not null default 'active',
  sort_order int not null default 0,
  metadata jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table brovik_global_fabrics (
  id text primary key,
  name text not null,
  slug text not null unique,
  aliases jsonb not null default '[]',
  search_terms jsonb not null default '[]',
  status text not null default 'active',
  sort_order int not null default 0,
  metadata jsonb not null default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

-- The garments that a business offers.
create table brovik_business_garments (
  id text primary key,
  business_uid text not null,
  global_garment_id text not null,
  garment_name text,
  custom_name text,
  image_uri text,
  is_active boolean default true,
  sort_order int default 0,
  metadata jsonb default '{}',
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (business_uid, global_garment_id)
);

insert into brovik_global_garments (
  id, name, slug, category, gender, region, country, culture, aliases, search_terms, description,
  sort_order
)
select 'garment-' || slug, name, slug, category, gender, region, country, culture,
  to_jsonb(string_to_array(aliases, ', ')), to_jsonb(string_to_array(terms, ', ')), description,
  10 * row_number() over ()
from (
  select *, lower(regexp_replace(name, '[^A-Za-z]+', '-', 'g')) as slug
  from (values
    ('Agbada', 'Traditional', 'men', 'West Africa', 'Nigeria', 'Yoruba', 'Agbada Set', 'wedding, robe, three piece', 'Wide-sleeved robe over buba and sokoto.'),
    ('Buba and Sokoto', 'Traditional', 'men', 'West Africa', 'Nigeria', 'Yoruba', 'Buba Sokoto', 'top, trousers, native', 'Loose top with drawstring trousers.'),
    ('Dansiki', 'Traditional', 'men', 'West Africa', 'Nigeria', 'Yoruba', 'Dashiki', 'casual, top', 'Short, loose top with an embroidered neck.'),
    ('Kaftan', 'Traditional', 'men', 'West Africa', 'Nigeria', 'Hausa', 'Caftan', 'native, senator, long top', 'Long, straight top worn with trousers.'),
    ('Babban Riga', 'Traditional', 'men', 'West Africa', 'Nigeria', 'Hausa', 'Riga, Gare', 'robe, sallah, embroidery', 'Great embroidered robe of the North.'),
    ('Jalabiya', 'Traditional', 'men', 'West Africa', 'Nigeria', 'Hausa', 'Jallabiya, Jalabia', 'prayer, sallah, long', 'Ankle-length garment in one piece.'),
    ('Senator Wear', 'Traditional', 'men', 'West Africa', 'Nigeria', '', 'Senator Suit, Senator', 'native, office, plain', 'Fitted top and trousers in one plain cloth.'),
    ('Isiagu', 'Traditional', 'men', 'West Africa', 'Nigeria', 'Igbo', 'Chieftaincy Top', 'lion head, title, igbo', 'Velvet top with lion heads, for title holders.'),
    ('Etibo', 'Traditional', 'men', 'West Africa', 'Nigeria', 'Ijaw', 'Woko', 'niger delta, shirt', 'Long shirt with studs, worn with a wrapper.'),
    ('Fugu', 'Traditional', 'men', 'West Africa', 'Ghana', 'Dagomba', 'Batakari, Smock', 'smock, northern ghana', 'Smock of hand-woven strips.'),
    ('Grand Boubou', 'Traditional', 'unisex', 'West Africa', 'Senegal', 'Wolof', 'Boubou, Bubu', 'robe, bazin', 'Flowing robe, often of shining bazin.'),
    ('Iro and Buba', 'Traditional', 'women', 'West Africa', 'Nigeria', 'Yoruba', 'Wrapper and Blouse', 'owambe, wrapper, top', 'Blouse with a wrapper tied at the waist.'),
    ('Aso Oke Bridal Set', 'Bridal', 'women', 'West Africa', 'Nigeria', 'Yoruba', 'Traditional Wedding Set', 'wedding, bride, gele', 'Iro, buba, ipele and gele for the bride.'),
    ('George Wrapper Set', 'Bridal', 'women', 'West Africa', 'Nigeria', 'Igbo', 'Double Wrapper', 'wedding, wrapper, blouse', 'Two wrappers of George with a lace blouse.'),
    ('Edo Bridal Gown', 'Bridal', 'women', 'West Africa', 'Nigeria', 'Edo', 'Velvet Bridal Set', 'wedding, coral, benin', 'Velvet gown for coral beads.'),
    ('Kaba and Slit', 'Traditional', 'women', 'West Africa', 'Ghana', 'Akan', 'Kaba', 'blouse, skirt, funeral, church', 'Shaped blouse with a long slit skirt.'),
    ('Bubu Gown', 'Dresses', 'women', 'West Africa', 'Nigeria', '', 'Boubou Gown, Free Gown', 'loose, casual, home', 'Loose gown that falls from the shoulders.'),
    ('Ankara Gown', 'Dresses', 'women', 'West Africa', 'Nigeria', '', 'Ankara Dress', 'wax print, party, dress', 'Shaped dress of printed cotton.'),
    ('Skirt and Blouse', 'Dresses', 'women', 'West Africa', 'Nigeria', '', 'Blouse and Skirt', 'church, wax print, lace', 'Matching fitted blouse and skirt.'),
    ('Owambe Lace Gown', 'Dresses', 'women', 'West Africa', 'Nigeria', '', 'Asoebi Gown', 'party, aso ebi, lace', 'Evening gown of lace for celebrations.'),
    ('Corset Gown', 'Dresses', 'women', 'West Africa', 'Nigeria', '', 'Corset Dress', 'party, boned, asoebi', 'Gown with a boned bodice.'),
    ('Wedding Gown', 'Bridal', 'women', '', '', '', 'White Gown, Bridal Gown', 'white wedding, church, bride', 'White gown for church or registry.'),
    ('Abaya', 'Traditional', 'women', 'West Africa', 'Nigeria', 'Hausa', 'Abayah', 'modest, long, sallah', 'Long, loose overgarment.'),
    ('Gele', 'Accessories', 'women', 'West Africa', 'Nigeria', 'Yoruba', 'Head Tie', 'headgear, autogele', 'Stiff cloth tied or sewn as a head wrap.'),
    ('Fila', 'Accessories', 'men', 'West Africa', 'Nigeria', 'Yoruba', 'Cap, Abeti Aja', 'hat, cap, native', 'Soft cap that goes with native wear.'),
    ('Hula', 'Accessories', 'men', 'West Africa', 'Nigeria', 'Hausa', 'Hausa Cap, Zanna Cap', 'hat, cap, embroidery', 'Embroidered round cap.'),
    ('Shirt', 'English Wear', 'men', '', '', '', 'Long Sleeve Shirt', 'office, corporate', 'Shirt with collar and buttons.'),
    ('Trousers', 'English Wear', 'unisex', '', '', '', 'Pants, Trouser', 'office, corporate', 'Tailored trousers.'),
    ('Two Piece Suit', 'English Wear', 'men', '', '', '', 'Suit', 'office, wedding, jacket', 'Jacket with trousers.'),
    ('Three Piece Suit', 'English Wear', 'men', '', '', '', 'Suit with Waistcoat', 'wedding, groom, jacket', 'Jacket, waistcoat and trousers.'),
    ('Blazer', 'English Wear', 'unisex', '', '', '', 'Jacket', 'office, corporate', 'Single jacket.'),
    ('Jumpsuit', 'English Wear', 'women', '', '', '', 'Playsuit', 'casual, party', 'Top and trousers in one piece.'),
    ('Pencil Skirt', 'English Wear', 'women', '', '', '', 'Straight Skirt', 'office, corporate', 'Narrow skirt to the knee.'),
    ('School Uniform', 'Uniforms', 'children', '', '', '', 'Uniform', 'pupil, pinafore, shorts', 'Uniform after the school''s pattern.'),
    ('Choir Robe', 'Uniforms', 'unisex', '', '', '', 'Church Robe', 'choir, church', 'Robe for choirs and clergy.'),
    ('Children''s Native Wear', 'Children', 'children', 'West Africa', 'Nigeria', '', 'Kiddies Native', 'boys, girls, birthday', 'Native wear in small sizes.')
  ) listed (name, category, gender, region, country, culture, aliases, terms, description)
) garment;

insert into brovik_global_fabrics (id, name, slug, aliases, search_terms, sort_order)
select 'fabric-' || slug, name, slug, to_jsonb(string_to_array(aliases, ', ')),
  to_jsonb(string_to_array(terms, ', ')), 10 * row_number() over ()
from (
  select *, lower(regexp_replace(name, '[^A-Za-z]+', '-', 'g')) as slug
  from (values
    ('Ankara', 'Wax Print, African Print', 'cotton, hollandais'),
    ('Aso Oke', 'Aso-Oke', 'hand woven, yoruba, wedding'),
    ('Adire', 'Tie and Dye', 'indigo, abeokuta, batik'),
    ('Kampala', 'Batik', 'tie dye, cotton'),
    ('Guinea Brocade', 'Brocade, Bazin', 'damask, shining, boubou'),
    ('Atiku', 'Atiku Fabric', 'native, men, plain'),
    ('Cashmere', 'Cashmere Suiting', 'senator, men, suit'),
    ('Swiss Voile Lace', 'Voile Lace', 'lace, cotton, agbada'),
    ('French Lace', 'Net Lace', 'lace, party'),
    ('Cord Lace', 'Guipure Lace', 'lace, party'),
    ('Beaded Lace', 'Sequin Lace', 'lace, bridal, stones'),
    ('George', 'Intorica', 'wrapper, igbo, bridal'),
    ('Akwete', 'Akwete Cloth', 'hand woven, igbo'),
    ('Kente', 'Kente Cloth', 'hand woven, ghana'),
    ('Velvet', 'Crushed Velvet', 'bridal, edo, soft'),
    ('Satin', 'Duchess Satin', 'bridal, shining, lining'),
    ('Chiffon', 'Crepe Chiffon', 'light, flowing'),
    ('Crepe', 'Scuba Crepe', 'dress, stretch'),
    ('Silk', 'Pure Silk', 'soft, shining'),
    ('Organza', 'Organza Silk', 'stiff, bridal'),
    ('Tulle', 'Net', 'veil, bridal'),
    ('Linen', 'Irish Linen', 'shirt, cool'),
    ('Cotton', 'Plain Cotton', 'shirt, uniform'),
    ('Polyester Suiting', 'TR Suiting, Vitelli', 'suit, trousers, office'),
    ('Wool Suiting', 'Italian Wool', 'suit, jacket'),
    ('Denim', 'Jeans', 'casual, heavy'),
    ('Khaki', 'Khaki Drill', 'uniform, trousers'),
    ('Sego Headtie', 'Sego', 'gele, head tie')
  ) listed (name, aliases, terms)
) fabric;
