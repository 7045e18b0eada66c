import type { Fields } from '@/base/fields';
import { inbox, keptInbox } from '@/navigation/inbox';
import { type PushTargets, pushText, pushType } from '@/server/pushFields';

const jobOrder = 'individual_client_order';
const jobAnswer = 'individual_client_requests';
const incomingOrders = 'business_incoming_orders';

/** The page to show in the tailoring workspace, by push type. */
const workspacePages: Record<string, string | ((push: Fields) => string)> = {
  brovik_business_card: 'individual_received_cards',
  brovik_business_card_accepted: 'business_clients_colleagues',
  brovik_handshake_request: 'business_pending_handshakes',
  brovik_handshake_accepted: 'individual_following',
  brovik_handshake_declined: 'individual_handshakes',
  brovik_job_request_accepted: jobAnswer,
  brovik_job_request_declined: jobAnswer,
  brovik_job_request: incomingOrders,
  brovik_market_interest: incomingOrders,
  brovik_job_terms_proposed: jobOrder,
  brovik_market_terms_proposed: jobOrder,
  brovik_job_terms_countered: incomingOrders,
  brovik_job_terms_approved: incomingOrders,
  brovik_market_terms_countered: incomingOrders,
  brovik_market_terms_approved: incomingOrders,
  brovik_market_fulfilment: ({ status }) =>
    String(status).toLowerCase() === 'delivered' ? 'business_market' : 'individual_market',
  brovik_proforma_invoice: 'individual_client_proforma',
};

/** The tab from which the workspace is opened. */
const services = '/(tabs)/services';

function openWorkspace(push: Fields) {
  const page = workspacePages[pushType(push)] ?? '';
  const target = typeof page === 'string' ? page : page(push);
  const requestId = target === jobOrder ? pushText(push, 'jobRequest') : '';
  const left = [
    keptInbox.leave('BROVIK_PENDING_NOTIFICATION_TARGET', target),
    requestId && keptInbox.leave('BROVIK_PENDING_NOTIFICATION_REQUEST_ID', requestId),
  ];
  // If they fail, the workspace opens on its first page.
  void Promise.allSettled(left).then(() =>
    inbox.leave({
      pendingOpenWorkspace: pushText(push, 'noticeText') || 'There is something new.',
    }),
  );
  return services;
}

export const brovikTargets: PushTargets = {
  ...Object.fromEntries(Object.keys(workspacePages).map((type) => [type, openWorkspace])),
  brovik: openWorkspace,
  order: openWorkspace,
};
