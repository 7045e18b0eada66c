import { type Href, router } from 'expo-router';

import { persistAcceptedContactFromNotification } from '@/areas/people/contacts/requests/acceptedPush';
import { type Fields, fieldsOf } from '@/base/fields';
import { inbox, keptInbox } from '@/navigation/inbox';
import { pushText, pushType } from '@/server/pushFields';
import { announceCall } from './pendingCall';

/** Leaves requests in the inbox, and returns the route to open. */
type Open = (push: Fields) => Href;

const home: Href = '/(tabs)';
const services: Href = '/(tabs)/services';

function openMessage(push: Fields): Href {
  inbox.leave({
    pendingMessageConvId: pushText(push, 'conversationToOpen'),
    pendingMessageContactUid: pushText(push, 'contactToOpen'),
    pendingMessageId: pushText(push, 'messageToOpen'),
  });
  return '/(tabs)/messages';
}

function openWallet(): Href {
  inbox.leave({ pendingOpenCofra: true });
  return services;
}

const openAttestation: Open = (push) => ({
  pathname: '/mirel-attestation',
  params: { invitationId: pushText(push, 'invitation') },
});

const openGroupInvitation: Open = (push) => ({
  pathname: '/group-invitation',
  params: { invitationId: pushText(push, 'invitation') },
});

const openStaffInvitation: Open = (push) => ({
  pathname: '/in-app',
  params: { messageId: pushText(push, 'inAppMessage'), invitationId: pushText(push, 'invitation') },
});

const businessRegistration: Href = '/(tabs)/services?search=Kelbo';

const targets: Record<string, Open> = {
  business_registration_policy_update: () => businessRegistration,
  mirel_attestation_invitation: openAttestation,
  mirel_attestation: openAttestation,
  group_invitation: openGroupInvitation,
  group_invite: openGroupInvitation,
  staff_invitation: openStaffInvitation,
  staff_invite: openStaffInvitation,
  incoming_call(push) {
    const callId = pushText(push, 'call');
    if (callId) announceCall(callId);
    return '/(tabs)/calls';
  },
  message: openMessage,
  chat_message: openMessage,
  contact_request: () => '/(tabs)/contacts',
  contact_request_accepted(push) {
    void persistAcceptedContactFromNotification(push);
    return '/(tabs)/contacts';
  },
  wallet: openWallet,
  cofra: openWallet,
  brovik: () => services,
  order: () => services,
};

const jobOrder = 'individual_client_order';
const jobAnswer = 'individual_client_requests';
const incomingOrders = 'business_incoming_orders';

/** The page to show in the tailoring workspace, by push type. */
const workspacePages: Record<string, string | ((push: Fields) => string)> = {
  brovik_business_card: 'individual_received_cards',
  brovik_business_card_accepted: 'business_clients_colleagues',
  brovik_handshake_request: 'business_pending_handshakes',
  brovik_handshake_accepted: 'individual_handshakes',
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

/** If it fails, the workspace opens on its first page. */
const leaveForWorkspace = (...left: Parameters<typeof keptInbox.leave>) =>
  void keptInbox.leave(...left).catch(() => {});

function openWorkspace(type: string, push: Fields): Href {
  const page = workspacePages[type] ?? '';
  const target = typeof page === 'string' ? page : page(push);
  leaveForWorkspace('BROVIK_PENDING_NOTIFICATION_TARGET', target);
  const requestId = pushText(push, 'jobRequest');
  if (target === jobOrder && requestId) {
    leaveForWorkspace('BROVIK_PENDING_NOTIFICATION_REQUEST_ID', requestId);
  }
  return services;
}

function targetOf(push: Fields): Href {
  const type = pushType(push);
  const actions = [push.action, fieldsOf(push.metadata).action];
  if (actions.includes('open_kelbo_business_registration')) return businessRegistration;
  if (Object.hasOwn(workspacePages, type)) return openWorkspace(type, push);
  return Object.hasOwn(targets, type) ? (targets[type]?.(push) ?? home) : home;
}

/** Opens the screen for a tapped notification or link. */
export function handleNotificationNavigation(payload: unknown): void {
  if (payload) router.push(targetOf(fieldsOf(payload)));
}
