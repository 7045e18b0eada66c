/*
 * Loads the quotation of an enquiry into one record and hangs the steps on it: saving a draft,
 * issuing it, accepting, declining and reloading. `QuotationPanel` decides whether the quotation
 * is open and for which side; `Quotation` does the work. Three things live side by side there: the
 * loaded details, the terms being edited and the step that awaits confirmation. The last two
 * remember the revision or version they build on, which is sent along as the expected one, and the
 * step is put aside when the loaded number moves away from it.
 */
import { useState } from 'react';
import { useStore } from 'zustand';

import {
  type QuotationDetails,
  quoteAccept,
  quoteDecline,
  quoteDetails,
  quoteIssue,
  quoteSave,
} from '@/contract/kelbo/quotations';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Text } from '@/ui/Text';
import { threadOf } from '../../network/enquiries';
import { actInKelboCapacity } from '../../service/kelboService';
import { draftName } from '../../workspace/desk';
import { Divider } from '../../workspace/screens/kit';
import type { CaseSectionProps } from '../../workspace/screens/roomScreens';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { useFollowing } from '../../workspace/screens/useFollowing';
import { actingOf } from '../record';
import { type CommercialTermsForm, draftTerms, money, startForm } from '../terms';
import { CommercialTermsEditor } from './CommercialTermsEditor';
import { DealLink } from './DealLink';
import { Draft, NextStep, OlderVersions, Version } from './quotationParts';
import { useHasPassed, useRecord } from './useRecord';

/** The price for an open enquiry: one side quotes it, the other accepts or declines. */
export function QuotationPanel({ enquiry, perspective }: CaseSectionProps) {
  const desk = useDesk();
  // Read once, without subscribing: it only sets the initial value of `isOpen`, so a later
  // selection neither opens nor closes the panel while it is mounted.
  const { selection } = desk.store.getState();
  // People may come from the news of it.
  const [isOpen, setOpen] = useState(
    selection?.kind === 'enquiry-thread' && selection.showsQuotation === true,
  );
  const details = useStore(threadOf(desk), (now) => now.details);
  // Another handler begins with what is stored, not with a colleague's half-typed words.
  const revision = details?.caseId === enquiry.id ? details.revision : 0;
  // The revision is a `key`, so a new one mounts a fresh `Quotation` and clears its pending
  // question. The thread store may hold the details of another case, whose revision must not count
  // here, so it is 0 until those of this enquiry are there.
  return (
    <>
      <Divider />
      {isOpen ? (
        <Quotation
          key={revision}
          caseRevision={revision}
          enquiryId={enquiry.id}
          side={perspective === 'received' ? 'provider' : 'buyer'}
          onClose={() => setOpen(false)}
        />
      ) : (
        <Button compact kind="outlined" label="View quotation" onPress={() => setOpen(true)} />
      )}
    </>
  );
}

/**
 * `name` opens the question for accepting and declining, and in lower case completes the confirm
 * button: 'Confirm issue quotation'.
 */
const actions = {
  issue: { name: 'Issue quotation', success: 'Quotation issued.' },
  accept: { name: 'Accept quotation', success: 'Quotation accepted.' },
  decline: { name: 'Decline quotation', success: 'Quotation declined.' },
};

interface Pending {
  action: keyof typeof actions;
  /** The revision of the draft, or the version of the quotation, that the person has seen. */
  expected: number;
}

interface Editing {
  form: CommercialTermsForm;
  /** On which the changes build. */
  revision: number;
  /** When editing began. A draft that is newer is shown above the form. */
  firstRevision: number;
}

interface QuotationProps {
  enquiryId: string;
  /** Another one has another handler. */
  caseRevision: number;
  side: 'buyer' | 'provider';
  onClose: () => void;
}

function Quotation({ enquiryId, caseRevision, side, onClose }: QuotationProps) {
  const desk = useDesk();
  const acting = actingOf(desk);
  // The case revision is part of the name, so terms typed under revision 4 don't turn up in the
  // form under revision 5.
  const [editing, setEditing, dropEditing] = useDraft<Editing | null>(
    draftName(desk, `quotation:${enquiryId}:${caseRevision}`),
    null,
  );
  const [asked, setAsked] = useState<Pending | null>(null);
  const { record, value, message, isLoading, isBusy, isBlocked } = useRecord({
    load: () => actInKelboCapacity(acting, quoteDetails, { enquiryId, perspective: side }),
    failure: 'Unable to open the quotation.',
    reloadHint: 'Reload to see the latest quotation.',
  });
  useFollowing(record.follow, value !== null);
  const newest = value?.versions[0];
  // Nobody confirms a step on what has been replaced since.
  const seen = asked?.action === 'issue' ? value?.revision : newest?.version;
  // If version 2 was to be accepted and version 3 has been loaded since, the numbers differ and
  // the confirmation disappears. For issuing, the draft's revision is compared instead, so a newly
  // loaded draft has the same effect.
  const pending = asked?.expected === seen ? asked : null;
  // Only an issued quotation is timed. The result is needed beside the stored status, which may
  // still say 'issued' after the moment has passed.
  const hasExpired = useHasPassed(newest?.status === 'issued' ? newest.expiresAt : undefined);
  const isIssued = newest?.status === 'issued' && !hasExpired;

  async function save({ form, revision }: Editing, currency: string) {
    try {
      // Stands inside the `try` because it runs before `record.send`: an error from the typed
      // terms must reach `refuse` and not become an unhandled rejection, since the button doesn't
      // wait for the result.
      const terms = draftTerms(form, currency);
      const draft = { enquiryId, expectedRevision: revision, terms };
      await record.send(
        ['quote.save', revision, terms],
        async (requestId) => {
          // Editing ends only after this call succeeds, so a refused save keeps the form open with
          // its text.
          await actInKelboCapacity(acting, quoteSave, { ...draft, requestId });
          dropEditing();
        },
        'Draft saved.',
      );
    } catch (error) {
      record.refuse(error);
    }
  }

  // Issuing goes by the revision of the draft, the two decisions by the version of the quotation;
  // `expected` holds whichever fits the action.
  async function confirm({ action, expected }: Pending) {
    const decide = action === 'accept' ? quoteAccept : quoteDecline;
    await record.send(
      [action, expected],
      (requestId) =>
        action === 'issue'
          ? actInKelboCapacity(acting, quoteIssue, {
              enquiryId,
              requestId,
              expectedRevision: expected,
            })
          : actInKelboCapacity(acting, decide, { enquiryId, requestId, expectedVersion: expected }),
      actions[action].success,
    );
    // Once `send` has resolved the question goes away, whether or not the step succeeded, so
    // another try starts from its button again.
    setAsked(null);
  }

  async function reload() {
    setAsked(null);
    // `firstRevision` is left alone. If editing began at 4 and the reload brings 6, the next save
    // expects 6, while 6 against 4 still marks the stored draft as newer. A load without a result
    // leaves the editing as it was.
    const now = await record.load();
    // What was typed stays, and can now be saved over the newer draft.
    if (now) setEditing((open) => open && { ...open, revision: now.revision });
  }

  // While a question is open, the draft's own buttons and those for accepting and declining are
  // out of the way, but an open form stays. Confirming a decision is disabled as soon as the
  // quotation is no longer issued or has expired, so a deadline that passes in front of an open
  // question still counts.
  return (
    <>
      <Button compact kind="outlined" label="Hide quotation" disabled={isBusy} onPress={onClose} />
      <Text variant="heading">Quotation</Text>
      {isLoading && (
        <Text variant="note" color="mutedText">
          Loading quotation…
        </Text>
      )}
      <StepMessage message={message} />
      {value && (
        <>
          <StepMessage kind="warning" message={value.closedBecause} />
          {newest ? (
            <Version version={newest} hasExpired={hasExpired} />
          ) : (
            <Text variant="note" color="mutedText">
              No quotation has been issued.
            </Text>
          )}
          {newest && !value.closedBecause && (
            <NextStep side={side} status={hasExpired ? 'expired' : newest.status} />
          )}
          <OlderVersions details={value}>
            {desk.may('offer.negotiate') && (isIssued || newest?.status === 'accepted') && (
              <DealLink to="bargain" deal={{ caseId: enquiryId, side }} disabled={isBlocked} />
            )}
          </OlderVersions>
          {value.canEdit && !pending && (
            <Draft
              details={value}
              isNewer={editing !== null && value.revision !== editing.firstRevision}
              isEditing={editing !== null}
              disabled={isBlocked}
              onIssue={() => setAsked({ action: 'issue', expected: value.revision })}
              onEdit={() => {
                // The stored draft comes first; without one, the terms of the newest quotation are
                // taken, if there is any. Both revisions start equal, so nothing counts as newer
                // yet.
                const { currency, revision, draft } = value;
                const form = startForm(currency, draft ?? newest?.terms);
                setEditing({ form, revision, firstRevision: revision });
              }}
            />
          )}
          {value.canEdit && value.currency && editing && (
            <>
              <Text variant="strong">{`Quotation draft · ${value.currency}`}</Text>
              <CommercialTermsEditor
                form={editing.form}
                setForm={(change) =>
                  setEditing((open) => open && { ...open, form: change(open.form) })
                }
                currency={value.currency}
                disabled={isBlocked}
              />
              <Button
                label="Save quotation draft"
                busy={isBusy}
                disabled={isLoading && !isBusy}
                onPress={() => void save(editing, value.currency)}
              />
              <Button
                compact
                kind="outlined"
                label="Cancel draft editing"
                disabled={isBlocked}
                onPress={dropEditing}
              />
            </>
          )}
          {value.canDecide && newest && isIssued && !pending && (
            <>
              <Button
                label="Accept quotation"
                disabled={isBlocked}
                onPress={() => setAsked({ action: 'accept', expected: newest.version })}
              />
              <Button
                compact
                kind="outlined"
                label="Decline quotation"
                disabled={isBlocked}
                onPress={() => setAsked({ action: 'decline', expected: newest.version })}
              />
            </>
          )}
          {pending && (
            <Confirmation
              sentence={questionOf(pending, value)}
              action={`Confirm ${actions[pending.action].name.toLowerCase()}`}
              cancelLabel="Cancel quotation action"
              isBusy={isBusy}
              isDisabled={pending.action !== 'issue' && !isIssued}
              onConfirm={() => void confirm(pending)}
              onCancel={() => setAsked(null)}
            />
          )}
        </>
      )}
      {(value || !isLoading) && (
        <Button
          compact
          kind="outlined"
          label="Reload quotation"
          disabled={isBlocked}
          onPress={() => void reload()}
        />
      )}
    </>
  );
}

/**
 * Issuing asks about the draft's total. Otherwise the newest quotation is named, as in 'Accept
 * quotation version 2 for' and its total; without any quotation the sentence is empty.
 */
function questionOf({ action, expected }: Pending, { draft, versions }: QuotationDetails): string {
  if (action === 'issue' && draft) {
    return `Share this draft with the customer for ${money(draft.amountMinor, draft.currency)}?`;
  }
  const terms = versions[0]?.terms;
  const total = terms ? money(terms.amountMinor, terms.currency) : '';
  return terms ? `${actions[action].name} version ${expected} for ${total}?` : '';
}
