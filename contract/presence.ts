import { procedure } from './procedures';

/** What others see of the signed-in person, and whether they are in a call. */
export const writePresence = procedure('orvanta_write_presence', {
  p_user_id: 'uuid',
  p_status: 'text',
  p_call_id: 'text',
  p_call_type: 'text',
}).returns<void>();
