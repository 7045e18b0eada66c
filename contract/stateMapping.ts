import { procedure } from './procedures';

/** The state of the person's phone that saved last. */
export interface StateMapping {
  device_id: string;
  /** The items of each part of the state. Missing where the phone that asks has them. */
  package?: Partial<Record<string, readonly object[]>>;
  mapping_version: number;
  saved_at: string;
}

export const getStateMapping = procedure('ov_get_my_state_mapping', {
  p_session_token: 'text',
  p_device_id: 'text',
  p_known_at: 'timestamp with time zone',
}).returns<StateMapping | null>();

export const saveStateMapping = procedure('ov_save_my_state_mapping', {
  p_session_token: 'text',
  p_device_id: 'text',
  p_package: 'jsonb',
  p_mapping_version: 'integer',
}).returns<string>();

/** The items that went and came in each part of the state. */
export type StateChanges = Record<string, { removed: object[]; added: object[] }>;

/** Null where the state isn't the known one any more. */
export const changeStateMapping = procedure('ov_change_my_state_mapping', {
  p_session_token: 'text',
  p_device_id: 'text',
  p_known_at: 'timestamp with time zone',
  p_changes: 'jsonb',
}).returns<string | null>();
