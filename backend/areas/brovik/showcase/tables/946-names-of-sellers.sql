-- From now on, they follow the profile.
update brovik_market_listings listing set business_name = profile.business_name
from brovik_business_profiles profile
where owner_uid = seller_uid and profile.business_name <> ''
  and profile.business_name is distinct from listing.business_name;
