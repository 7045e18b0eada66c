/*
 * Builds a business card from the present business profile and delivers it to one Orvanta user in
 * two ways at once: as a chat message and as an entry among their received cards.
 * `sendBusinessCard` uses the recipient already held in the `cardSending` slice, or else opens the
 * picker. `sendBusinessCardToRecipientNow` does the sending and reports each stage through
 * `notice`. The id that `sendOnce` hands over goes into both the message id and the card id.
 */
import { convId } from '@/areas/messages/directConversationKey';
import {
  loadPhoneAuthoritativeContacts,
  refreshPhoneContactsFromServer,
} from '@/areas/people/contacts/contactRuntime';
import { fitsPerson } from '@/areas/people/contacts/fitsPerson';
import { failureOf } from '@/base/failure';
import type { Fields } from '@/base/fields';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { useAppStore } from '@/store/appStore';
import { upsertBusinessCardInbox } from '../../records/people/handshakes';
import { getOrvantaPhoneCountryByKey } from '../../records/people/phoneCountries';
import { business } from '../../workspace/business/business';
import { normalizeBusinessPhoneLocal } from '../../workspace/business/phoneNumber';
import { slice } from '../../workspace/slices';
import { createNotification } from '../../workspace/telling/notifications';
import { sendBrovikPush } from '../../workspace/telling/pushes';
import { writeIntoChat } from '../../workspace/telling/writeIntoChat';
import type { Workspace } from '../../workspace/workspace.types';
import { clientBook } from '../book/clientBook';

type SendMode = 'direct' | 'chat';

/** Somebody who uses Orvanta. */
export interface BrovikCardRecipient {
  /**
   * Identifies the person throughout: the merged list is made unique by it, and the conversation
   * key and the inbox entry are built from it.
   */
  uid: string;
  name: string;
  phone: string;
  /**
   * Empty for the phone's contacts, so an address can come only from the client book.
   */
  email: string;
  avatar: string;
}

interface CardSending {
  recipientPickerVisible: boolean;
  recipientSendMode: SendMode;
  /** Gets the next card without being asked for. */
  recipient: BrovikCardRecipient | null;
  /**
   * Clients aren't stored here; `cardRecipients` joins them in on each call, so the list follows
   * the client book.
   */
  recipientPhoneContacts: BrovikCardRecipient[];
  /** What was sent, until the server has answered. */
  sent: SentRequest | null;
  /** How the last sending went. */
  notice: string;
}

export const cardSending = slice<CardSending>('cardSending', () => ({
  recipientPickerVisible: false,
  recipientSendMode: 'direct',
  recipient: null,
  recipientPhoneContacts: [],
  sent: null,
  notice: '',
}));

/**
 * Contacts without an `ovUserId` drop out, because there would be no uid to deliver to.
 */
const toRecipients = (
  contacts: Awaited<ReturnType<typeof loadPhoneAuthoritativeContacts>>,
): BrovikCardRecipient[] =>
  contacts
    .filter(({ ovUserId }) => ovUserId)
    .map(({ ovUserId, name, phone, avatar }) => ({
      uid: ovUserId,
      name: name || 'Orvanta Contact',
      phone: phone ?? '',
      email: '',
      avatar: avatar ?? '',
    }));

/**
 * Fills the list twice: first with the contacts that load from the phone's side, then with the
 * refreshed ones, so the picker needn't wait for the server.
 */
async function refreshCardRecipients(workspace: Workspace): Promise<void> {
  const show = (recipientPhoneContacts: BrovikCardRecipient[]) =>
    cardSending.change(workspace, { recipientPhoneContacts });
  const contacts = await loadPhoneAuthoritativeContacts(workspace.me);
  show(toRecipients(contacts));
  const refreshed = await refreshPhoneContactsFromServer(workspace.me, contacts);
  // Any result other than an array leaves the first list in place.
  if (Array.isArray(refreshed)) show(toRecipients(refreshed));
}

/** The phone's contacts, then the clients who use Orvanta; each person once. */
export function cardRecipients(workspace: Workspace): BrovikCardRecipient[] {
  const clients = clientBook.of(workspace).clients.filter(({ clientUid }) => clientUid);
  const all = [
    ...cardSending.of(workspace).recipientPhoneContacts,
    ...clients.map(({ clientUid, fullName, phone, email, avatar }) => ({
      uid: clientUid,
      name: fullName || 'Client',
      ...{ phone, email },
      avatar,
    })),
  ];
  // A Map keeps a key at its first place but with its last value. Reversed, the phone's entry is
  // set last and wins over the client's. From the phone's A and B and the client A, the result is
  // B, then A with the phone's details.
  return [...new Map(all.reverse().map((each) => [each.uid, each])).values()].reverse();
}

/** By name or number, as people write them, e-mail address or Orvanta ID. */
export function findRecipients(
  recipients: readonly BrovikCardRecipient[],
  typed: string,
): BrovikCardRecipient[] {
  // An empty search leaves everybody in the list, since each string includes the empty one.
  const wanted = typed.trim().toLowerCase();
  return recipients.filter(
    (person) =>
      fitsPerson(person, wanted) || `${person.email} ${person.uid}`.toLowerCase().includes(wanted),
  );
}

const notice = (workspace: Workspace, text: string) =>
  cardSending.change(workspace, { notice: text });

/**
 * Opens the picker before the contacts are there. If loading them fails, that is only logged and
 * the picker stays usable with the clients and whatever was listed before.
 */
function openRecipientPicker(workspace: Workspace, recipientSendMode: SendMode): void {
  cardSending.change(workspace, { recipientPickerVisible: true, recipientSendMode });
  void refreshCardRecipients(workspace).catch((error) =>
    console.warn('[BrovikManagerNative] phone contacts load failed', error),
  );
}

/**
 * Takes a snapshot of the profile at the time of sending; later changes to the business don't
 * reach this object. The same uid and the same logo fill several fields each, so they have to stay
 * in step.
 */
function buildBusinessCard(workspace: Workspace): Fields {
  const { me } = workspace;
  const now = business.of(workspace);
  const { name: countryName, dial } = getOrvantaPhoneCountryByKey(now.businessCountry);
  const { businessLogoUri: logo, businessName, stableShopId } = now;
  // If no local number remains, the card's phone stays empty instead of holding just the dial
  // code.
  const localPhone = normalizeBusinessPhoneLocal(now.businessPhone, dial);
  return {
    type: 'brovik_business_card',
    version: 1,
    shopId: stableShopId,
    stableShopId,
    ownerUid: me,
    senderUid: me,
    businessUid: me,
    tailorUid: me,
    businessName,
    businessInitial: businessName.slice(0, 1).toUpperCase(),
    businessLogoUri: logo,
    cardImageUri: logo,
    businessCardImageUri: logo,
    ownerName: useAppStore.getState().user?.name || 'Tailor',
    businessPhone: localPhone && dial + localPhone,
    businessCategory: now.businessCategory,
    businessCountry: now.businessCountry,
    businessCountryName: countryName,
    businessCountryDial: dial,
    businessAddress: now.businessAddress,
    source: 'brovik_manager_business_profile',
  };
}

/**
 * Rejects unless the recipient gets the card, in the chat or among the received cards. Returns whether
 * the chat has it: clients who are no contacts can't be written to.
 */
async function deliverBusinessCardThroughChat(
  workspace: Workspace,
  { uid, name, phone }: BrovikCardRecipient,
  card: Fields,
  id: string,
): Promise<boolean> {
  const now = Date.now();
  const conversationKey = convId(workspace.me, uid);
  // With shop S1 and id 7, the message is BUSINESS-CARD-CHAT-S1-7 and the card S1-7. Both depend
  // on nothing else, so a repeat with the same id names the same message and card.
  const messageId = `BUSINESS-CARD-CHAT-${card.shopId}-${id}`;
  const cardId = `${card.shopId}-${id}`;
  const type = 'brovik_business_card';

  // Waits for both ways even if one fails, as either is enough for the card to arrive. In the
  // inbox entry, `...card` has to come first: the later `source` replaces the one that the card
  // brings along.
  const ways = await Promise.allSettled([
    writeIntoChat(workspace, uid, {
      id,
      messageId,
      type,
      text: `Business Card from ${card.businessName}`,
      metadata: { businessCard: card, senderName: card.ownerName, receiverUid: uid },
      at: now,
    }),
    upsertBusinessCardInbox(uid, cardId, {
      ...card,
      id: cardId,
      receiverUid: uid,
      conversationId: conversationKey,
      messageId,
      status: 'delivered',
      source: 'orvanta_chat_business_card_send',
    }),
  ]);
  const failures = ways.filter((way) => way.status === 'rejected');
  for (const { reason } of failures) console.warn('[BrovikManagerNative] card delivery', reason);
  // Gives up only if both ways failed, and then with the reason from the chat, which is first in
  // the list.
  if (failures.length === ways.length) throw failures[0]?.reason;
  const isInChat = ways[0].status === 'fulfilled';
  // Here the chat must have worked, or the line above would have thrown. The push and the
  // notification both name `cardId`, so they are left out when no such entry was stored.
  if (ways[1].status === 'rejected') return isInChat;
  await sendBrovikPush(uid, 'brovik-business-card', cardId);
  await createNotification(workspace, {
    type,
    title: 'New Business Card',
    message: `${card.businessName} sent you a Business Card.`,
    clientUid: uid,
    clientPhone: phone,
    clientName: name,
    sourceId: cardId,
    action: { type: 'open_conversation', conversationKey, messageId },
  });
  return isInChat;
}

/**
 * Both modes take the same path of delivery; they differ in these words and in the status fields
 * of the card.
 */
const texts = {
  direct: {
    open: 'Send Card opened. Search/select an Orvanta user. Selecting a user will send immediately.',
    sending: (name: string) => `Sending Business Card to ${name}...`,
    sent: (name: string) =>
      `Business Card sent to ${name} through Orvanta Messages. BHI is pending client acceptance.`,
  },
  chat: {
    open: 'Send via Orvanta Chat opened. Search/select an Orvanta user. Selecting a user will send immediately.',
    sending: (name: string) => `Sending Business Card through Orvanta Chat to ${name}...`,
    sent: (name: string) =>
      `Business Card sent via Orvanta Chat to ${name}. BHI is pending client acceptance.`,
  },
};

/** Sends the card to the chosen recipient, or asks for one. */
export async function sendBusinessCard(workspace: Workspace, mode: SendMode): Promise<void> {
  const { recipient } = cardSending.of(workspace);
  // The recipient stays in the slice after a sending, so the next card goes to the same person
  // without the picker.
  if (recipient) return sendBusinessCardToRecipientNow(workspace, recipient, mode);
  notice(workspace, texts[mode].open);
  openRecipientPicker(workspace, mode);
}

/**
 * Doesn't reject when delivery fails: the reason ends up in `notice`, so callers can't tell
 * success from failure by the promise.
 */
export async function sendBusinessCardToRecipientNow(
  workspace: Workspace,
  recipient: BrovikCardRecipient,
  mode: SendMode,
): Promise<void> {
  // Happens before the request, so the person stays chosen for another try if it fails.
  cardSending.change(workspace, { recipient, recipientPickerVisible: false });
  const { sending, sent } = texts[mode];
  notice(workspace, sending(recipient.name));
  const keep = (kept: SentRequest | null) => cardSending.change(workspace, { sent: kept });
  const form = { kept: cardSending.of(workspace).sent, keep };
  // The card is built once and serves both as content for `sendOnce` and for delivery. The times
  // in `delivery` stay out of that content, so the same card to the same person gives equal
  // content on each try.
  const card = buildBusinessCard(workspace);
  const now = new Date().toISOString();
  const delivery = {
    status: mode === 'chat' ? 'chat_delivery_pending' : 'ready_for_direct_card',
    deliveryMode: mode === 'chat' ? 'orvanta_chat' : 'direct_card_chat_visible',
    originalSendMode: mode,
    ...{ createdAt: now, queuedAt: now },
  };
  try {
    const isInChat = await sendOnce([recipient.uid, card], form, ({ id }) =>
      deliverBusinessCardThroughChat(workspace, recipient, { ...card, ...delivery }, id),
    );
    // Reached only after a delivery. After a failure `sent` isn't cleared, and the next try passes
    // it on as `kept`.
    keep(null);
    const withoutChat = `Business Card sent to ${recipient.name}, who finds it under Received Cards.`;
    notice(workspace, isInChat ? sent(recipient.name) : withoutChat);
  } catch (error) {
    const { message } = failureOf(error, 'Unknown error');
    notice(workspace, `Business Card send failed: ${message}`);
  }
}
