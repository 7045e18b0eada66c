import { pojo, unknown } from 'decoders';

import { type ApiPath, apiPath } from './api';
import { type Fields, fieldsOf } from './fields';

/** Which rows of a table are meant. */
export interface Rows {
  /** What these columns hold. A list stands for any of its values. */
  where?: Readonly<Record<string, unknown>>;
  /** One of these columns, or several, must hold the value. */
  either?: { columns: readonly string[]; is: string };
  /** Other conditions. */
  conditions?: readonly [column: string, operator: 'gt' | 'not.in', value: unknown][];
}

export interface SortedRows extends Rows {
  /** Sorted by this column: the newest time or greatest number first. */
  newest?: string;
  /** Sorted by these columns, from the lowest. */
  sorted?: readonly string[];
}

/** What can be done with the rows of a table. */
export type RecordCall =
  | ({ list: string } & SortedRows)
  | ({ find: string } & SortedRows)
  /** Replaces the row with the same key, if there is one. */
  | { save: string; key: string; row: Fields }
  | { change: string; where: Fields; changes: Fields }
  | { remove: string; where: Fields };

/**
 * A call in which ":me" stands for the person who asks, and other names with a colon for what the request
 * holds under that name.
 */
export type RecordOperation = RecordCall & {
  /** The request holds other columns as well: all but those named here. */
  takesRow?: true;
  /**
   * The column that keeps the app's own record. It takes the place of the row in the request of a `save` and
   * in the reply of a `list`, and a `change` leaves in it what it doesn't name.
   */
  record?: string;
  /** What each record of the reply says besides. */
  adds?: Fields;
  /** Refuses, in these words, to replace another row than that of the request's `expectedUpdatedAt`. */
  outdated?: string;
  /** The app asks for it with `askService`, as the call alone doesn't say when. */
  byName?: true;
};

type Operations = Readonly<Record<`${'GET' | 'POST'} ${string}`, RecordOperation>>;

const businessOf = (...columns: string[]) => ({ either: { columns, is: ':me' } });
const sentInvoices = { document_type: 'proforma', client_visible: true, delivery_status: 'sent' };
const outdatedWork =
  'Catalogue entry changed or requires the existing media workflow. Reload before saving.';

export const outdatedMeasurements = 'Measurements changed on another device. Reload before saving.';

const unverified = {
  receiptVerification: 'participant_linked_unverified',
  status: 'unverified',
};

/**
 * What the API service does with tailoring records, by the switch of the build that makes the app ask it.
 * The server runs each as the person who asks, so that the rules of the tables hold.
 */
export const recordOperations = {
  BM_OWNER_READ_API_ENABLED: {
    'GET my-profile': { find: 'brovik_business_profiles', where: { owner_uid: ':me' } },
    'POST my-profile': {
      save: 'brovik_business_profiles',
      key: 'owner_uid',
      row: { owner_uid: ':me' },
      takesRow: true,
    },
    'GET customers': {
      list: 'brovik_contacts',
      where: { tailor_uid: ':me' },
      newest: 'updated_at',
    },
    'POST customer-save': {
      save: 'brovik_contacts',
      key: 'tailor_uid,id',
      row: { tailor_uid: ':me' },
      takesRow: true,
    },
    'POST customer-remove': { remove: 'brovik_contacts', where: { id: ':id', tailor_uid: ':me' } },
    'GET business-orders': {
      list: 'brovik_orders',
      ...businessOf('business_uid', 'tailor_uid'),
      newest: 'updated_at_ms',
    },
    'GET client-orders': {
      list: 'brovik_orders',
      ...businessOf('client_uid', 'customer_uid'),
      newest: 'updated_at_ms',
    },
    'GET incoming-job-requests': {
      list: 'brovik_job_requests',
      where: { receiver_uid: ':me' },
      newest: 'updated_at',
    },
    'GET sent-job-requests': {
      list: 'brovik_job_requests',
      where: { sender_uid: ':me' },
      newest: 'updated_at',
    },
    'GET my-catalog': {
      list: 'brovik_catalog',
      where: { tailor_uid: ':me' },
      newest: 'updated_at',
    },
  },
  BM_ORDER_API_ENABLED: {
    'GET order-detail': { find: 'brovik_orders', where: { id: ':id' } },
  },
  BM_JOB_API_ENABLED: {
    'POST job-request-create': {
      save: 'brovik_job_requests',
      key: 'id',
      row: { id: ':id', sender_uid: ':me', receiver_uid: ':receiverUid', proposal_version: 0 },
      record: 'payload',
    },
    'POST job-request-decline': {
      change: 'brovik_job_requests',
      where: { id: ':id' },
      changes: { workflow_stage: 'rejected' },
    },
  },
  BM_B2B_API_ENABLED: {
    'GET b2b-relationships': {
      list: 'brovik_b2b_relationships',
      ...businessOf('business_a_uid', 'business_b_uid'),
      newest: 'updated_at',
    },
    'GET b2b-between': {
      find: 'brovik_b2b_relationships',
      either: { columns: ['business_a_uid', 'business_b_uid'], is: ':peerUid' },
    },
    'POST b2b-request': {
      save: 'brovik_b2b_relationships',
      key: 'pair_key',
      row: { initiator_uid: ':me', recipient_uid: ':peerUid', status: 'pending' },
    },
    'POST b2b-transition': {
      change: 'brovik_b2b_relationships',
      where: { id: ':id' },
      changes: { status: ':status' },
    },
  },
  BM_INVOICE_API_ENABLED: {
    'GET business-proforma-invoices': {
      list: 'brovik_invoices',
      where: { tailor_uid: ':me', document_type: 'proforma' },
      newest: 'updated_at',
    },
    'GET client-proforma-invoices': {
      list: 'brovik_invoices',
      where: { client_uid: ':me', ...sentInvoices },
      newest: 'updated_at',
    },
    'GET business-official-invoices': {
      list: 'brovik_official_invoices',
      where: { tailor_uid: ':me' },
      newest: 'updated_at',
    },
    'GET client-official-invoices': {
      list: 'brovik_official_invoices',
      where: { client_uid: ':me' },
      newest: 'updated_at',
    },
  },
  BM_RECEIPT_API_ENABLED: {
    'GET business-receipts': {
      list: 'cofra_payment_receipts',
      where: { 'metadata->>tailorUid': ':me' },
      newest: 'created_at',
      record: 'metadata',
      adds: unverified,
    },
    'GET client-receipts': {
      list: 'cofra_payment_receipts',
      where: { uid: ':me', 'metadata->>sourceModule': 'brovik_manager' },
      newest: 'created_at',
      record: 'metadata',
      adds: unverified,
    },
  },
  BM_STAFF_API_ENABLED: {
    'GET staff': {
      list: 'brovik_staff',
      ...businessOf('business_uid', 'tailor_uid'),
      sorted: ['staff_name'],
      record: 'payload',
      adds: { ownerUid: ':me' },
    },
    'POST staff-save': {
      save: 'brovik_staff',
      key: 'business_uid,id',
      row: { id: ':id', business_uid: ':me', tailor_uid: ':me' },
      record: 'payload',
    },
    'POST staff-remove': { remove: 'brovik_staff', where: { id: ':id', business_uid: ':me' } },
  },
  BM_CATALOGUE_API_ENABLED: {
    'POST catalogue-save': {
      save: 'brovik_catalog',
      key: 'id',
      row: { id: ':id', tailor_uid: ':me' },
      record: 'metadata',
      outdated: outdatedWork,
      byName: true,
    },
    'POST catalogue-archive': {
      change: 'brovik_catalog',
      where: { id: ':id', tailor_uid: ':me' },
      changes: { metadata: { status: 'deleted' } },
      record: 'metadata',
      outdated: outdatedWork,
      byName: true,
    },
  },
  BM_MEASUREMENT_API_ENABLED: {
    'GET measurement-setup': { find: 'brovik_measurement_setup', where: { owner_uid: ':me' } },
    'POST measurement-setup': {
      save: 'brovik_measurement_setup',
      key: 'owner_uid',
      row: { owner_uid: ':me', fields: ':fields', payload: { fields: ':fields' } },
      outdated: outdatedMeasurements,
      byName: true,
    },
    'GET individual-measurements': {
      find: 'brovik_individual_measurements',
      where: { owner_uid: ':me' },
    },
    'POST individual-measurements': {
      save: 'brovik_individual_measurements',
      key: 'owner_uid',
      row: {
        owner_uid: ':me',
        template_fields: ':templateFields',
        measurements: ':measurements',
        unit: ':unit',
      },
      outdated: outdatedMeasurements,
      byName: true,
    },
  },
} satisfies Record<string, Operations>;

/** The address of an operation, such as "GET customers". */
export const recordPath = (name: string): ApiPath<Fields, unknown> =>
  apiPath(name.replace(' ', ' /api/v1/bm/') as `GET /${string}`, {
    request: pojo,
    reply: unknown,
    envelope: 'data',
    // As much as the tables take.
    maxBody: 10_000_000,
  });

/** "staff_name" is `staffName` in the app's records. */
export const fieldOf = (column: string): string =>
  column.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase());

/** The app's own record of a row: what the given column keeps of it, and all that the others say. */
export function recordOf(row: Fields, column: string): Fields {
  const others = Object.entries(row).filter(([name, value]) => name !== column && value !== null);
  return {
    ...fieldsOf(row[column]),
    ...Object.fromEntries(others.map(([name, value]) => [fieldOf(name), value])),
  };
}

/** What can happen to a material of the stock, for "POST inventory-action". */
export const stockActions = ['create', 'use', 'restock', 'archive'] as const;
