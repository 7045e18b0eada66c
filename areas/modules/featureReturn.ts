/*
 * Receives the target and payload that a module hands back, leaves notes in the inbox for the
 * screen that will open, and returns its route. The notes are left before the route is returned,
 * so they are there when the screen opens.
 */
import { firstText, isFields, textOf } from '@/base/fields';
import { CORE_ROUTES, normalizeCoreTarget } from '@/navigation/feature/coreNavigation';
import { inbox } from '@/navigation/inbox';

/** An invalid payload is ignored: the target still opens. */
function parsePayload(text: string): unknown {
  try {
    return JSON.parse(text || '{}');
  } catch {
    return {};
  }
}

/** The route that a module opens. The inbox tells that screen what to show. */
export function takeFeatureReturn(target: string, payloadText: string) {
  const name = normalizeCoreTarget(target);
  const payload = parsePayload(payloadText);
  if (name === 'messages' && isFields(payload)) {
    // In this block `name` is the contact's, not the target's. With both an id and a name the chat
    // gets a whole person; with the id alone, just the id.
    const [ovUserId, name] = [firstText(payload, 'contactUid'), firstText(payload, 'name')];
    inbox.leave({
      pendingMessageConvId: firstText(payload, 'conversationId'),
      ...(ovUserId && name
        ? { pendingMessagePerson: { ovUserId, name, phone: firstText(payload, 'phone') } }
        : { pendingMessageContactUid: ovUserId }),
    });
  }
  if (name === 'cofra') {
    inbox.leave({
      pendingOpenCofra: true,
      pendingCofraReceivableRef: receivableRefOf(payload),
      pendingCofraOrigin: 'workspace',
    });
  }
  return CORE_ROUTES[name];
}

function receivableRefOf(payload: unknown): string {
  // Takes `{ receivableRef: 'R-1' }` as well as a bare 'R-2'. An object without a reference gives
  // an empty string.
  return isFields(payload) ? String(payload.receivableRef ?? '') : textOf(payload);
}
