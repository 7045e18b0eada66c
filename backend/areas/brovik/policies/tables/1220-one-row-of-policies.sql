-- The service charge and the limits of catalogues stand in `brovik_policies` only.
update brovik_policies set catalog_media_policy = limits.policy || '{"enabled": true}'
from catalog_media_policy limits where brovik_policies.id = 'default';

drop table catalog_media_policy;

alter table orvanta_global_settings
  drop column "vanticEnabled", drop column "vanticPercent", drop column "vanticBasis",
  drop column "vanticPayer", drop column "orvantaServiceChargeEnabled",
  drop column "orvantaServiceChargePercent";
