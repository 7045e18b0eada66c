/*
 * Takes the person from a push notification to what it is about. `followNotice` takes the stored
 * notification, works out the capacity it was meant for and puts both into the Kelbo store. Once a
 * desk for that capacity is there, `openNotified` uses up the entry and opens the deal, the
 * agreements or the conversation.
 */
import { type Fields, fieldsOf, firstText } from '@/base/fields';
import { keptInbox } from '@/navigation/inbox';
import { onceFound } from '@/store/onceFound';
import { type Desk, openDestination, select } from '../workspace/desk';
import {
  type Kelbo,
  type KelboState,
  loadKelboActingOptions,
  type NotifiedCase,
} from '../workspace/kelbo';
import { runAfterRegistrationSave } from '../workspace/registrationGuard';
import type { KelboDestination } from '../workspace/routes';
import { openEnquiryThread } from './enquiries';

/**
 * The destination and the kind of selection for each event about a deal. Events that aren't listed
 * lead to the enquiries, except `witness`, which is handled on its own.
 */
const deals: Readonly<Record<string, [KelboDestination, 'bargain' | 'agreement']>> = {
  offer: ['Bargains', 'bargain'],
  counteroffer: ['Bargains', 'bargain'],
  offer_rejected: ['Bargains', 'bargain'],
  offer_withdrawn: ['Bargains', 'bargain'],
  offer_accepted: ['Agreements', 'agreement'],
  review_approved: ['Agreements', 'agreement'],
  review_held: ['Agreements', 'agreement'],
  review_rejected: ['Agreements', 'agreement'],
  signature: ['Agreements', 'agreement'],
  witnessed: ['Agreements', 'agreement'],
  never_signed: ['Agreements', 'agreement'],
};

/** In which capacity the person has it, by how the server names a party. Null if they don't any more. */
async function capacityOf(party: string): Promise<Pick<KelboState, 'choice' | 'business'> | null> {
  // `business:42` gives the kind `business` and the id `42`. Only a business is looked up, since
  // the person may no longer act for it; any kind but `business` and `professional` counts as
  // personal.
  const [kind, id] = party.split(':');
  if (kind !== 'business') {
    return { choice: kind === 'professional' ? 'Professional' : 'Personal', business: null };
  }
  const { companyContexts } = await loadKelboActingOptions();
  const business = companyContexts.find((company) => company.id === id);
  return business ? { choice: 'Representative', business } : null;
}

async function enter({ store, registrationLeave }: Kelbo, push: Fields): Promise<void> {
  const capacity = await capacityOf(firstText(push, 'party'));
  if (!capacity) return;
  const notified: NotifiedCase = {
    event: firstText(push, 'event'),
    caseId: firstText(push, 'caseId'),
    side: push.side === 'provider' ? 'provider' : 'buyer',
  };
  // Waits for the registration to be saved, as the switch leaves its page. Capacity, notice and
  // visit change in one step, so no desk sees only part of it.
  await runAfterRegistrationSave(registrationLeave, () =>
    store.setState(({ visits }) => ({ ...capacity, area: 'cr', notified, visits: visits + 1 })),
  );
}

/** Enters Clients & Relations in the capacity in which the person was told of something. */
export async function followNotice(kelbo: Kelbo): Promise<void> {
  try {
    const text = await keptInbox.take('KELBO_PENDING_NOTIFICATION');
    if (text) await enter(kelbo, fieldsOf(JSON.parse(text)));
  } catch (error) {
    console.warn('[Kelbo] notification not followed', error);
  }
}

/** Opens what the person was told of. A conversation waits for its list, which stays if it isn't there. */
export async function openNotified(desk: Desk): Promise<void> {
  const { store } = desk.workspace.kelbo;
  const { notified } = store.getState();
  // While the company's permissions are checked: another desk follows.
  if (!notified || desk.isBlocked) return;
  // Cleared before anything opens, so the same notice isn't followed twice.
  store.setState({ notified: null });
  const { event, caseId, side } = notified;
  if (event === 'witness') {
    await openDestination(desk, 'Agreements', 'cr');
    return;
  }
  // The event comes from outside, and a plain lookup would also find inherited names such as
  // `constructor`.
  const deal = Object.hasOwn(deals, event) ? deals[event] : undefined;
  if (!(await openDestination(desk, deal?.[0] ?? 'Enquiries', 'cr'))) return;
  if (deal) return select(desk, { kind: deal[1], data: { caseId, side } });
  const perspective = side === 'provider' ? 'received' : 'sent';
  const { visit } = desk.store.getState();
  onceFound(desk.store, {
    find: () => desk.store.getState()[perspective].find(({ id }) => id === caseId),
    // Stops waiting once the person goes elsewhere or opens something, so a late list can't pull
    // them away.
    isWaiting: () => desk.store.getState().visit === visit && !desk.store.getState().selection,
    open: (enquiry) =>
      void openEnquiryThread(desk, enquiry, perspective, event.startsWith('quotation')),
  });
}
