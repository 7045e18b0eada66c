/*
 * Translates staff members between table rows and records. Most values exist twice, in a column
 * and in the metadata. Reading prefers the column, then the copy, then a default; writing sets
 * both from the same value, so that they agree. A write covers all fields, and those left out of
 * the input become defaults.
 */
import { type Fields, fieldsOf, firstSet } from '@/base/fields';

/** A staff member's roles and status, together with every key of the row's metadata. */
export interface StaffUser {
  uid: string;
  command_center_enabled: boolean;
  commander_enabled: boolean;
  commander_status: string;
  commander_roles: string[];
  commander_level: string;
  admin_status: string;
  admin_roles: string[];
  created_as: string;
  promoted_by_uid: string;
  promoted_by_name: string;
  max_super_commanders?: number;
  created_at?: string;
  updated_at?: string;
  metadata: Fields;
  /**
   * Admits the metadata keys that reading spreads into the record. Their types are unknown until
   * checked.
   */
  [field: string]: unknown;
}

/**
 * Just the uid is required, but whoever changes one field should pass the whole record: an input
 * of nothing but a uid writes the status 'none', no roles and both switches off.
 */
export type StaffUserInput = Partial<StaffUser> & { uid: string };

/** A list in the column wins, even an empty one. */
const rolesOf = (column: unknown, ...copies: unknown[]) =>
  Array.isArray(column) ? (column as string[]) : firstSet<string[]>(...copies, []);

export function denormalizeStaffUser(row: Fields): StaffUser {
  const metadata = fieldsOf(row.metadata);
  // Stays undefined if neither place has a value; the spread below then adds no key.
  const maxSuperCommanders = firstSet<number>(
    row.max_super_commanders,
    metadata.maxSuperCommanders,
    undefined,
  );
  // The metadata comes first, so that the fields worked out below win over keys of the same name.
  // The commander status falls back to the admin status: with no status of its own in the column
  // or the copy, a row with the admin status 'approved' gives 'approved' for both. The admin
  // status doesn't borrow in return when reading.
  return {
    ...metadata,
    uid: firstSet(row.uid, metadata.uid, ''),
    command_center_enabled:
      row.command_center_enabled === true || metadata.commandCenterEnabled === true,
    commander_enabled: row.commander_enabled === true || metadata.commanderEnabled === true,
    commander_status: firstSet(
      row.commander_status,
      metadata.commanderStatus,
      row.admin_status,
      'none',
    ),
    commander_roles: rolesOf(
      row.commander_roles,
      metadata.commanderRoles,
      metadata.commander_roles,
    ),
    commander_level: firstSet(row.commander_level, metadata.commanderLevel, 'none'),
    admin_status: firstSet(row.admin_status, metadata.adminStatus, 'none'),
    admin_roles: rolesOf(row.admin_roles, metadata.adminRoles, metadata.admin_roles),
    created_as: firstSet(row.created_as, metadata.createdAs, ''),
    promoted_by_uid: firstSet(row.promoted_by_uid, metadata.promotedByUid, ''),
    promoted_by_name: firstSet(row.promoted_by_name, metadata.promotedByName, ''),
    ...(maxSuperCommanders && { max_super_commanders: maxSuperCommanders }),
    created_at: firstSet(row.created_at, metadata.created_at),
    updated_at: firstSet(row.updated_at, metadata.updated_at),
    metadata,
  };
}

/**
 * Builds the row to save. The switches, level, statuses and roles are worked out once and then
 * used for the columns and for the metadata, so the two can't drift apart.
 */
export function normalizeStaffUser(record: StaffUserInput): Fields {
  const { uid } = record;
  const updated_at = new Date().toISOString();
  const command_center_enabled = record.command_center_enabled === true;
  // Access to the command center includes the commander switch: true and false come out as true
  // and true. The reverse doesn't hold.
  const commander_enabled = command_center_enabled || record.commander_enabled === true;
  const commander_level = firstSet(record.commander_level, 'none');
  // Each status fills in for the other if one is missing: 'approved' for the commander alone is
  // written to both. If both are given, each keeps its own value.
  const admin_status = firstSet(record.admin_status, record.commander_status, 'none');
  const commander_status = firstSet(record.commander_status, record.admin_status, 'none');
  const admin_roles = firstSet<string[]>(record.admin_roles, []);
  // Roles are borrowed in one direction: admin roles also serve as commander roles if those are
  // missing, but commander roles don't make anyone an admin.
  const commander_roles = firstSet<string[]>(record.commander_roles, record.admin_roles, []);
  // Older metadata is kept, but its copies of these fields are overwritten because it is spread
  // first. Empty texts, and a maximum of 0, become null in the columns.
  return {
    uid,
    command_center_enabled,
    commander_enabled,
    commander_level,
    admin_status,
    commander_status,
    admin_roles,
    commander_roles,
    created_as: record.created_as || null,
    promoted_by_uid: record.promoted_by_uid || null,
    promoted_by_name: record.promoted_by_name || null,
    max_super_commanders: record.max_super_commanders || null,
    updated_at,
    // The staff console reads and queries these names.
    metadata: {
      ...record.metadata,
      uid,
      commandCenterEnabled: command_center_enabled,
      commanderEnabled: commander_enabled,
      commanderStatus: commander_status,
      commanderRoles: commander_roles,
      commanderLevel: commander_level,
      adminStatus: admin_status,
      adminRoles: admin_roles,
      updated_at,
    },
  };
}
