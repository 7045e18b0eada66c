/*
 * Loads and shows the conversation about an enquiry, and sends replies and new enquiries. Each
 * call goes through the desk's capacity if it has one, and otherwise through the path that works
 * without. The conversation lives in a state that belongs to the desk's visit, and an answer from
 * the server is written there only while it still matters. Sending goes through `desk.run`, where
 * an error that is thrown ends the task before its success text.
 */
import { latestOnly } from '@/base/async';
import type { KelboBusiness } from '@/contract/kelbo/businesses';
import {
  caseDetails,
  type EnquiryCase,
  enquiryReply,
  enquiryResponses,
  enquirySubmit,
  enquiryThread,
  type KelboEnquiry,
  type KelboResponse,
  replyToEnquiry,
  submitEnquiry as submitEnquiryPath,
} from '@/contract/kelbo/enquiries';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { pageState } from '@/store/pageState';
import { actInKelboCapacity, KelboCapacityDenied, kelboRequest } from '../service/kelboService';
import { type Desk, select, visitState } from '../workspace/desk';

interface ThreadState {
  /** Null until they have been loaded. */
  responses: readonly KelboResponse[] | null;
  isLoading: boolean;
  /** Null unless a business has received the enquiry, and lets this person see where it lies. */
  details: EnquiryCase | null;
}

/** The conversation about the open enquiry. */
export const threadOf = visitState<ThreadState>(() => ({
  responses: null,
  isLoading: false,
  details: null,
}));

/**
 * Kept for each visit. Calling what it returns starts a run and gives back a check that turns
 * false once a newer one starts.
 */
const threadRuns = pageState(latestOnly);

const loadResponses = ({ acting }: Desk, enquiryId: string) =>
  acting
    ? actInKelboCapacity(acting, enquiryThread, { enquiryId })
    : kelboRequest(enquiryResponses, { enquiryId });

/**
 * Only a business representative has case details. A refusal counts as none, but any other error
 * makes the whole opening fail.
 */
async function loadCase({ acting }: Desk, enquiryId: string): Promise<EnquiryCase | null> {
  if (acting?.capacity !== 'business-representative') return null;
  try {
    return await actInKelboCapacity(acting, caseDetails, { enquiryId });
  } catch (error) {
    // They may read the enquiry, but not how it is handled.
    if (error instanceof KelboCapacityDenied) return null;
    throw error;
  }
}

/** Opens an enquiry with its conversation. In a capacity it opens once the server has allowed it. */
export async function openEnquiryThread(
  desk: Desk,
  enquiry: KelboEnquiry,
  perspective: 'sent' | 'received',
  showsQuotation = false,
): Promise<void> {
  const thread = threadOf(desk);
  const { visit } = desk.store.getState();
  const isNewest = threadRuns(visit)();
  const isCurrent = () => isNewest() && desk.store.getState().visit === visit;
  const open = () =>
    select(desk, { kind: 'enquiry-thread', data: enquiry, perspective, showsQuotation });
  // Without a capacity the enquiry opens at once and fills in later. With one it is selected only
  // after loading, so a refused enquiry never gets opened.
  if (!desk.acting) open();
  desk.tell('');
  thread.setState({ responses: null, details: null, isLoading: true });
  try {
    const [responses, details] = await Promise.all([
      loadResponses(desk, enquiry.id),
      perspective === 'received' ? loadCase(desk, enquiry.id) : null,
    ]);
    // Another enquiry may have been opened meanwhile, or the visit may have changed. This result
    // must not replace what is shown then.
    if (!isCurrent()) return;
    thread.setState({ responses, details });
    if (desk.acting) open();
  } catch (error) {
    if (isCurrent()) await desk.showFailure(error);
  } finally {
    // eslint-disable-next-line no-restricted-syntax -- It loads what was opened, and the newest counts.
    if (isNewest()) thread.setState({ isLoading: false });
  }
}

/** Shows what others have answered since. */
export async function followThread(desk: Desk, enquiryId: string): Promise<void> {
  const thread = threadOf(desk);
  // Every change puts a new object in the store, so comparing with this one shows whether anything
  // happened during the request. If so, the answer is dropped.
  const before = thread.getState();
  if (!before.responses) return;
  const responses = await loadResponses(desk, enquiryId).catch(() => null);
  if (thread.getState() !== before || !responses) return;
  // Only a longer conversation is taken over, so an answer that lags behind can't remove a reply
  // already shown.
  if (responses.length > before.responses.length) thread.setState({ responses });
}

export const sendEnquiryReply = (
  desk: Desk,
  enquiry: KelboEnquiry,
  typed: string,
  onSent: () => void,
) =>
  desk.run(async (isCurrent) => {
    const thread = threadOf(desk);
    const message = typed.trim();
    if (message.length < 2) throw new Error('Enter your reply.');
    const { acting } = desk;
    const reply = { enquiryId: enquiry.id, message };
    await (acting
      ? actInKelboCapacity(acting, enquiryReply, reply)
      : kelboRequest(replyToEnquiry, reply));
    // Comes before the check, because the reply has been sent even if the person has since gone
    // elsewhere.
    onSent();
    if (!isCurrent()) return;
    // The reply is there, even if the conversation can't be loaded again.
    const responses = await loadResponses(desk, enquiry.id).catch((error) => {
      console.warn('[Kelbo] conversation', error);
    });
    if (responses) thread.setState({ responses });
  }, 'Reply recorded on this enquiry.');

interface EnquiryDraft {
  purpose: string;
  subject: string;
  message: string;
  /** As what it was sent, while nobody knows whether it has arrived. */
  sent: SentRequest | null;
}

export const emptyEnquiry: EnquiryDraft = {
  purpose: 'general',
  subject: '',
  message: '',
  sent: null,
};

export const submitEnquiry = (
  desk: Desk,
  business: KelboBusiness,
  { purpose, sent: kept, ...typed }: EnquiryDraft,
  keep: (sent: SentRequest) => void,
  onSent: () => void,
) =>
  desk.run(async () => {
    const [subject, message] = [typed.subject.trim(), typed.message.trim()];
    if (!subject || !message) {
      throw new Error('Subject, message and existing Orvanta session are required.');
    }
    const letter = { purpose, subject, message };
    const { acting } = desk;
    // In a capacity the letter carries an id and the ids it replaces, so the server can recognise
    // a repeat. If `40 caps` got no answer and is sent again as `45 caps`, the second names the
    // first as replaced.
    await (acting
      ? sendOnce([acting, business.id, letter], { kept, keep }, ({ id, earlier }) =>
          actInKelboCapacity(acting, enquirySubmit, {
            businessId: business.id,
            requestId: id,
            replaces: [...earlier],
            ...letter,
          }),
        )
      : kelboRequest(submitEnquiryPath, { to_business_id: business.id, ...letter }));
    onSent();
    select(desk, null);
  }, 'Enquiry submitted.');
