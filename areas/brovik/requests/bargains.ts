import { numberOf } from '@/base/fields';
import type { BrovikJobRequest } from '../records/work/jobRequests';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';
import { type RequestTerms, type TypedTerms, termsOf, typedTermsOf } from './terms';

interface Draft {
  /** The proposal that it answers. */
  version: number;
  edits: Partial<TypedTerms>;
}

/** Terms that somebody is typing, by request. They outlive a failure, and the app. */
export const bargains = slice(
  'bargains',
  () => ({ drafts: {} as Readonly<Record<string, Draft>> }),
  ['drafts'],
);

const editsOf = (drafts: Readonly<Record<string, Draft>>, request: BrovikJobRequest) => {
  const draft = drafts[request.id];
  // After a new proposal, the old numbers would answer the wrong one.
  return draft?.version === request.proposalVersion ? draft.edits : null;
};

/** After an offer that was too low, the business begins with its own last price. */
function termsToEdit(request: BrovikJobRequest): RequestTerms {
  const terms = termsOf(request);
  if (terms.negotiation !== 'declined') return terms;
  const own = request.proposalHistory.findLast(({ proposalBy }) => proposalBy === 'tailor');
  return { ...terms, price: own?.labourAmount ?? terms.price };
}

/** What the fields show, and whether it differs from the stored terms. */
export function draftOf(drafts: Readonly<Record<string, Draft>>, request: BrovikJobRequest) {
  const stored = typedTermsOf(termsToEdit(request));
  const edits = editsOf(drafts, request);
  const typed = { ...stored, ...edits };
  const isSame = (name: keyof TypedTerms) =>
    typeof typed[name] === 'string'
      ? numberOf(String(typed[name]).replace(/,/g, '')) ===
        numberOf(String(stored[name]).replace(/,/g, ''))
      : typed[name] === stored[name];
  return {
    typed,
    isEditing: edits !== null,
    isChanged: !(Object.keys(stored) as (keyof TypedTerms)[]).every(isSame),
  };
}

/** With no edits yet, the fields open with the stored terms. */
export const editTerms = (
  workspace: Workspace,
  request: BrovikJobRequest,
  edits: Partial<TypedTerms> = {},
): void =>
  bargains.change(workspace, ({ drafts }) => ({
    drafts: {
      ...drafts,
      [request.id]: {
        version: request.proposalVersion,
        edits: { ...editsOf(drafts, request), ...edits },
      },
    },
  }));

export const dropTerms = (workspace: Workspace, requestId: string): void =>
  bargains.change(workspace, ({ drafts: { [requestId]: _dropped, ...drafts } }) => ({ drafts }));
