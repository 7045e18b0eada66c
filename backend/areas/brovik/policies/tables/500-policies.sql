-- What Orvanta charges tailoring businesses for, and the periods and films that returns and disputes
-- need. The app reads the row "default".
create table brovik_policies (
  id text primary key,
  -- The app refuses every policy of a row without it.
  vantic_percent numeric not null check (vantic_percent > 0),
  vantic_basis text default 'service_subtotal',
  vantic_payer text default 'client',
  vantic_label text default 'Brovik Manager Service Charge',
  vantic_charge_code text default 'VANTIC',
  service_code text default 'brovik_manager',
  fgc_enabled boolean default true,
  fgc_percent numeric default 0 check (fgc_percent between 0 and 100),
  fgc_basis text default 'tailor_sourced_fabric',
  fgc_payer text default 'client',
  fgc_charge_code text default 'FGC',
  market_policy jsonb not null default '{}',
  catalog_media_policy jsonb not null default '{}',
  dispute_return_policy jsonb not null default '{}',
  policy_version int not null default 1,
  enabled boolean not null default true,
  metadata jsonb not null default '{}',
  updated_at timestamptz not null default now()
);

-- Orders keep to the policy they were made under.
create table brovik_former_policies (
  policy_version int primary key,
  policy jsonb not null,
  replaced_at timestamptz not null default now()
);

insert into brovik_policies (
  id, vantic_percent, fgc_percent, market_policy, catalog_media_policy, dispute_return_policy
) values (
  'default',
  5,
  2,
  '{
    "enabled": true, "fullPaymentRequired": true,
    "vanticEnabled": true, "vanticPercent": 5, "vanticBasis": "market_bargain_subtotal",
    "vanticPayer": "client", "vanticChargeCode": "VANTIC",
    "dgcEnabled": true, "dgcPercent": 3, "dgcBasis": "delivery_fee",
    "dgcPayer": "client", "dgcChargeCode": "DGC"
  }',
  '{
    "enabled": true,
    "storageBytes": 1073741824, "maxPicturesPerEntry": 8, "maxVideosPerEntry": 2,
    "maxPictureBytes": 10485760, "maxVideoBytes": 104857600, "maxVideoDurationSeconds": 60,
    "allowedImageMimeTypes": ["image/jpeg", "image/png", "image/webp"],
    "allowedVideoMimeTypes": ["video/mp4", "video/quicktime", "video/webm"]
  }',
  '{
    "configured": true,
    "windows": {
      "orderIssueReportingHours": 72, "marketIssueReportingHours": 48, "marketReturnHours": 72,
      "tbResponseHours": 48, "icResponseHours": 48, "tovrinResponseHours": 24,
      "approvedReturnHandoverHours": 72, "returnTransitTimeoutHours": 168,
      "tbReturnedItemInspectionHours": 48, "correctionRemakeCompletionHours": 336,
      "replacementHours": 168, "refundProcessingHours": 72, "caseInactivityTimeoutHours": 168,
      "resolutionAcceptanceHours": 72, "autoCloseHours": 168, "appealEscalationHours": 72
    },
    "evidence": {
      "tbOriginalPackagingVideoRequired": true, "icReceiptOpeningVideoRequired": true,
      "icReturnPackagingVideoRequired": true, "tbReturnReceiptOpeningVideoRequired": true
    },
    "receiptFallback": {
      "courierDeliveryCanStartEligibility": false, "pickupHandoverCanStartEligibility": false,
      "deliveryProofRequired": true, "delayedReceiptEvidenceGraceHours": 24,
      "networkUploadGraceHours": 24
    },
    "financial": {
      "garmentRefundMode": "case_by_case", "tailoringRefundMode": "case_by_case",
      "fabricRefundMode": "case_by_case", "deliveryFeeTreatment": "case_by_case",
      "vanticTreatment": "case_by_case", "dgcTreatment": "case_by_case",
      "vatTreatment": "case_by_case", "otherGovernedChargesTreatment": "case_by_case",
      "returnDeliveryPayer": "case_decision", "partialRefundAllowed": true, "fullRefundAllowed": true
    }
  }'
);

-- The currency and the tax, unless the staff have set them.
insert into orvanta_global_settings (id, currency, "vatEnabled", "vatPercent", source)
values ('finance', 'NGN', true, '7.5', 'orvanta_global_settings/finance')
on conflict (id) do nothing;
