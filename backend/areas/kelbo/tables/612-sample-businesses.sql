-- So that the directory isn't empty on a first look. They belong to nobody: name somebody as their
-- representative on /dev to answer for them.
insert into kelbo_businesses
  (legal_name, trading_name, category, description, verification_level, decision, decided_at)
select legal_name, trading_name, category, description, level, 'approved', now()
from (values
  ('Balogun Fabric Sellers Ltd', 'Balogun Fabric Sellers', 'Textile retail', 'business-verified',
    'Aso-oke, lace and adire by the bundle from Balogun Market, Lagos Island. Matching sets for families and wedding parties, with samples sent before you pay.'),
  ('Iseyin Weavers’ Cooperative Union of Oyo State', '', 'Textile production', 'enhanced-verified',
    'Sixty-two hand weavers in Iseyin. Sanyan, alaari and etu to order, in your own colours, from ten metres.'),
  ('Okafor Logistics Services Ltd', 'Okafor Logistics', 'Courier services', 'business-verified',
    'Same-day delivery in Lagos and Ibadan, next day to Abuja and Port Harcourt. Cash on delivery for small shops.'),
  ('Kemi Thread & Trimmings', 'Kemi Thread & Trimmings', 'Textile retail', 'business-verified',
    'Thread, zips, buttons, stones and lining in Yaba. Tailors order on a weekly account.'),
  ('Zaria Leather Works Ltd', 'Zaria Leather Works', 'Leather goods', 'business-verified',
    'Bags, belts and sandals from vegetable-tanned goatskin. Small runs with your own brand.')
) sample (legal_name, trading_name, category, level, description);

insert into kelbo_opportunities (title, category, description) values
  ('School uniforms for 340 pupils', 'Tailoring',
    'A primary school in Surulere needs two sets for each pupil before September. Fabric is supplied.'),
  ('Weekly deliveries between Aba and Lagos', 'Logistics',
    'Six to eight cartons of shoes every Friday, for at least a year.'),
  ('Canteen for a workshop of 45 people', 'Catering',
    'Lunch on working days in Ikeja, with a kitchen on site.');
