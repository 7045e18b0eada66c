import { procedure } from './procedures';

/** What finance staff can do with a withdrawal. */
export type WithdrawalMove = 'approve' | 'hold' | 'reject' | 'settle';

/** `p_action` is a `WithdrawalMove`. */
export const transitionWithdrawal = procedure('cofra_transition_withdrawal', {
  p_request_id: 'uuid',
  p_action: 'text',
  p_actor_uid: 'uuid',
  p_reason: 'text',
  p_settlement_reference: 'text',
}).returns<{ ok: boolean } | null>();
