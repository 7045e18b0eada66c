import { inWords } from '../../../../base/inWords';
import {
  sendTailoringPush,
  type TailoringPush,
  tailoringPushes,
} from '../../../../contract/tailoringPushes';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { type Fields, textOf } from '../../fields';

type Side = 'client' | 'business';

interface Announcement {
  /** Who sends it. Without one, either side does. */
  from?: Side;
  /** The states of the record in which there is this to tell. Without them: all. */
  states?: readonly unknown[];
  title: string;
  body: (record: Record<string, string>) => string;
}

const announcements: Record<TailoringPush, Announcement> = {
  'brovik-handshake-request': {
    from: 'client',
    states: ['pending_business_acceptance'],
    title: 'New Handshake Request',
    body: ({ clientName }) => `${clientName} sent you a handshake request.`,
  },
  'brovik-handshake-accepted': {
    from: 'business',
    states: ['accepted'],
    title: 'Handshake Accepted',
    body: ({ businessName }) => `${businessName} accepted your handshake.`,
  },
  'brovik-handshake-declined': {
    from: 'business',
    states: ['declined'],
    title: 'Handshake Declined',
    body: ({ businessName }) => `${businessName} declined your handshake.`,
  },
  'brovik-business-card': {
    from: 'business',
    states: ['delivered'],
    title: 'New Business Card',
    body: ({ businessName }) => `${businessName} sent you a Business Card.`,
  },
  'brovik-business-card-accepted': {
    from: 'client',
    states: ['accepted'],
    title: 'Business Card Saved',
    body: ({ clientName }) => `${clientName} saved your Business Card.`,
  },
  'brovik-job-request': {
    from: 'client',
    states: [null, '', 'fixed_price_requested'],
    title: 'New Incoming Job',
    body: ({ clientName, garmentType, marketListingTitle }) =>
      marketListingTitle
        ? `${clientName} is interested in ${marketListingTitle}.`
        : `${clientName} asks for: ${garmentType}.`,
  },
  'brovik-job-terms-proposed': {
    from: 'business',
    states: ['tailor_proposed'],
    title: 'Tailor Sent Job Terms',
    body: ({ businessName }) => `${businessName} sent terms for your approval.`,
  },
  'brovik-job-terms-countered': {
    from: 'client',
    states: ['client_countered'],
    title: 'Counter Offer',
    body: ({ clientName }) => `${clientName} sent a counter offer.`,
  },
  'brovik-job-terms-approved': {
    from: 'client',
    states: ['client_approved'],
    title: 'Terms Approved',
    body: ({ clientName }) => `${clientName} approved your terms.`,
  },
  'brovik-job-request-accepted': {
    from: 'business',
    states: ['tailor_accepted'],
    title: 'Terms Accepted — Order Preparation',
    body: ({ businessName }) => `${businessName} accepted the approved terms.`,
  },
  'brovik-job-request-declined': {
    from: 'business',
    states: ['rejected'],
    title: 'Job Request Declined',
    body: ({ businessName }) => `${businessName} declined your job request.`,
  },
  'brovik-proforma-invoice': {
    from: 'business',
    states: ['sent'],
    title: 'New Proforma Invoice',
    body: ({ businessName, piNo }) => `${businessName} sent you Proforma Invoice ${piNo}.`,
  },
  'brovik-market-fulfilment': {
    title: 'Market Purchase',
    body: ({ marketListingTitle, status = '' }) =>
      `${marketListingTitle} is ${inWords(status)} now.`,
  },
};

/** Of garments on the market, phones open other pages. */
const marketTypes: Partial<Record<TailoringPush, string>> = {
  'brovik-job-request': 'brovik_market_interest',
  'brovik-job-terms-proposed': 'brovik_market_terms_proposed',
  'brovik-job-terms-countered': 'brovik_market_terms_countered',
  'brovik-job-terms-approved': 'brovik_market_terms_approved',
};

const typeOf = (name: TailoringPush, { context }: Fields): string =>
  (context === 'market' && marketTypes[name]) || name.replaceAll('-', '_');

export function answerPushes(answer: Answer, { database, pushes }: Backend): void {
  for (const [key, { from, states, title, body }] of Object.entries(announcements)) {
    const name = key as TailoringPush;
    const idField = tailoringPushes[name];

    answer(sendTailoringPush(name), async ({ token, ...ids }, { me }) => {
      const [ticket] = await database.query<{ recipient: string }>(
        `delete from push_tickets where ticket = $1 and sender_uid = $2 and expires_at > now()
         returning recipient_uid as recipient`,
        [token, me],
      );
      if (!ticket) throw new Refusal(403, 'no_ticket', 'This push can’t be sent any more.');
      const [found] = await database.query<{ record: Fields | null }>(
        'select pushed_record($1, $2) || pushed_names(pushed_record($1, $2)) as record',
        [idField, ids[idField] ?? ''],
      );
      const { state, ...record } = found?.record ?? {};
      const sides = { client: record.clientUid, business: record.businessUid };
      const sender = from ?? (sides.client === me ? 'client' : 'business');
      const recipient = sender === 'client' ? sides.business : sides.client;
      if (sides[sender] !== me || recipient !== ticket.recipient) {
        throw new Refusal(404, 'no_record', 'There is nothing to tell this person.');
      }
      if (states && !states.includes(state)) {
        throw new Refusal(409, 'has_changed', 'This has changed meanwhile.');
      }
      const said = Object.fromEntries(
        Object.entries(record).map(([field, value]) => [
          field,
          typeof value === 'number' ? String(value) : textOf(value),
        ]),
      );
      const type = typeOf(name, record);
      const sent = await pushes.send(ticket.recipient, {
        ...said,
        type,
        title,
        body: body(said),
        recipientOvUserId: ticket.recipient,
      });
      return { sent };
    });
  }
}
