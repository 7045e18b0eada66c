import { isFields, textOf } from '@/base/fields';
import { handOff } from '@/navigation/handOff';
import { CORE_ROUTES, normalizeCoreTarget } from './coreNavigation';

interface Destination {
  pathname: (typeof CORE_ROUTES)[keyof typeof CORE_ROUTES];
  params: Record<string, string>;
}

const trimmed = (value: unknown) => String(value ?? '').trim();

/** A payload that is no JSON counts as none: the place is still worth going to. */
function parsePayload(text: string): unknown {
  try {
    return JSON.parse(text || '{}');
  } catch {
    return {};
  }
}

/** Where a feature leads to. What the wallet has to know there is left for it. */
export function takeFeatureReturn(target: string, payloadText: string): Destination {
  const name = normalizeCoreTarget(target);
  const payload = parsePayload(payloadText);
  const params: Record<string, string> = {};
  if (name === 'messages' && isFields(payload)) {
    for (const field of ['contactUid', 'conversationId']) {
      const value = trimmed(payload[field]);
      if (value) params[field] = value;
    }
  }
  if (name === 'cofra') {
    handOff.pendingCofraReceivableRef = receivableRefOf(payload);
    handOff.pendingOpenCofra = true;
  }
  return { pathname: CORE_ROUTES[name], params };
}

function receivableRefOf(payload: unknown): string {
  return isFields(payload) ? String(payload.receivableRef ?? '') : textOf(payload);
}
