import { IS_ORVANTA_PRODUCTION } from './environment';

const isOn = !IS_ORVANTA_PRODUCTION && process.env.EXPO_PUBLIC_TAILORING_API !== 'off';

/** Which tailoring records go through the API service. All others are read and written in their tables. */
export const TAILORING_API = {
  BM_OWNER_READ_API_ENABLED: isOn,
  BM_B2B_API_ENABLED: isOn,
  BM_INVOICE_API_ENABLED: isOn,
  BM_RECEIPT_API_ENABLED: isOn,
  BM_ORDER_API_ENABLED: isOn,
  BM_JOB_API_ENABLED: isOn,
  BM_STAFF_API_ENABLED: isOn,
  BM_CATALOGUE_API_ENABLED: isOn,
  BM_MEASUREMENT_API_ENABLED: isOn,
  // The service has none of these yet.
  BM_NEGOTIATION_API_ENABLED: false,
  BM_SUBLET_API_ENABLED: false,
  BM_DISPUTES_API_ENABLED: false,
  BM_INVENTORY_API_ENABLED: false,
};
