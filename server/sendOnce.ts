import { fieldsOf } from '@/base/fields';
import { randomUuid } from '@/platform/security/random';
import { withSecondTry } from './secondTry';

/** Under which id a form was sent, while nobody knows whether it has arrived. */
export interface SentRequest {
  id: string;
  /** All that was sent, and to whom. */
  content: string;
  /** Tries with other content, which may have arrived, too. */
  earlier: readonly string[];
}

function sentAs(kept: SentRequest | null, content: unknown, newId = randomUuid): SentRequest {
  const text = JSON.stringify(content);
  if (kept?.content === text) return kept;
  return { id: newId(), content: text, earlier: kept ? [...kept.earlier, kept.id] : [] };
}

const isGone = (error: unknown): boolean => {
  const { code, status } = fieldsOf(error);
  return ['PT404', 'PT409'].includes(String(code)) || status === 404 || status === 409;
};

interface SentForm {
  /** What the form was sent as before, if no answer has come. */
  kept: SentRequest | null;
  /** Keeps it with the form until that has been sent. */
  keep: (sent: SentRequest) => void;
  newId?: () => string;
}

/**
 * Sends a form so that the server does it once, also if an answer gets lost and the person tries again. A
 * request's id belongs to exactly what is sent, and to whom: anything else is a new request, which names the
 * earlier ones, so that it can take their place.
 */
export async function sendOnce<Reply>(
  content: unknown,
  { kept, keep, newId }: SentForm,
  send: (sent: SentRequest) => Promise<Reply>,
): Promise<Reply> {
  const sent = sentAs(kept, content, newId);
  keep(sent);
  try {
    return await withSecondTry(() => send(sent));
  } catch (error) {
    // What came of the first try was deleted meanwhile. Sent once more, the same content is a new request.
    if (isGone(error)) keep({ ...sent, content: '' });
    throw error;
  }
}

/** Only the ids of this rule, for a form that nobody stores. Forget the id once it has worked. */
export function createRequestKey() {
  let kept: SentRequest | null = null;
  return {
    of(...content: unknown[]): string {
      kept = sentAs(kept, content);
      return kept.id;
    },
    forget(): void {
      kept = null;
    },
  };
}
