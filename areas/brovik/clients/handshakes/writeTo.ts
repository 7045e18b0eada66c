/*
 * Leads from a partner to a chat, or to a contact request if the two aren't contacts. `writeTo`
 * asks for the relationship and either opens the chat or shows an alert, whose second button
 * starts `askForContact`. That one sends the request and tells the outcome in another alert.
 */
import {
  needsHumanVerification,
  sendContactRequest,
} from '@/areas/people/contacts/requests/sendRequest';
import { getRelationshipPolicy } from '@/areas/people/relationships/relationshipService';
import { failureOf } from '@/base/failure';
import type { MainApp } from '@/navigation/feature/MainApp';
import { workspaceAlert } from '../../workspace/alerts';
import type { Workspace } from '../../workspace/workspace.types';

/** The other side of a request, an order or a sale. */
export interface Partner {
  uid: string;
  name: string;
  phone?: string;
}

/** Opens the chat with somebody. Only contacts have one: others are asked to become one. */
export async function writeTo(
  workspace: Workspace,
  { openChat }: Pick<MainApp, 'openChat'>,
  partner: Partner,
): Promise<void> {
  const { uid, name, phone = '' } = partner;
  // Without an answer, the chat itself says what is possible.
  const policy = await getRelationshipPolicy(uid).catch(() => null);
  // Opens the chat unless there is a valid answer that says otherwise. A failed request gives null
  // and takes this way too, as does an answer without `ok`.
  if (!policy?.ok || policy.relationshipState === 'active') {
    return openChat({ contactUid: uid, name, phone });
  }
  // Nothing is sent yet; the promise of `writeTo` settles without waiting for the person's choice.
  workspaceAlert(
    workspace,
    'info',
    'Not a Contact Yet',
    `You and ${name} can write to each other as soon as you are contacts. Send a contact request?`,
    [
      { text: 'Not Now', style: 'cancel' },
      { text: 'Send Request', onPress: () => void askForContact(workspace, partner) },
    ],
  );
}

/**
 * Runs detached from the alert's button, so it has to catch its own failures and show them.
 */
async function askForContact(
  workspace: Workspace,
  { uid, name, phone = '' }: Partner,
): Promise<void> {
  const tell = (type: 'info' | 'success' | 'error', title: string, message: string) =>
    workspaceAlert(workspace, type, title, message);
  try {
    const person = { ovUserId: uid, name, phone, avatar: '' };
    const outcome = await sendContactRequest(person);
    // A refusal is an answer rather than an exception, so it is shown as information.
    if (outcome.kind === 'refused') return tell('info', 'Contact Request', `${outcome.message}.`);
    if (outcome.kind === 'restored' || outcome.kind === 'updated') {
      return tell('success', 'Contact Restored', `You can write to ${name} now.`);
    }
    // Any other outcome counts as a request that still waits for the other side.
    const message = `You can write to each other once ${name} has accepted it.`;
    tell('success', 'Contact Request Sent', message);
  } catch (error) {
    const message = needsHumanVerification(error)
      ? 'Complete Human Verification in Settings first. Then you can send contact requests.'
      : failureOf(error, 'The contact request could not be sent. Please try again.').message;
    tell('error', 'Contact Request Not Sent', message);
  }
}
