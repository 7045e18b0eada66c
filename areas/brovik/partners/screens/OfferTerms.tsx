/*
 * Draws the terms of a sublet offer and the button that sends it. Each input shows a value of the
 * shared draft and writes its change back through edit, so nothing typed is held here. The order
 * supplies the client's delivery date and the records that could be shared, while the amount comes
 * from the draft alone. SendOffer reads the same draft together with the known sublets, so a
 * change to the work scope higher up the page can lock the button too.
 */
import { StyleSheet } from 'react-native';

import { dayOf } from '@/base/dates';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ChipChoices } from '@/ui/forms/Choices';
import { DateField } from '@/ui/forms/DateField';
import { FormSection } from '@/ui/forms/FormSection';
import { MoneyField } from '@/ui/forms/MoneyField';
import { Facts } from '@/ui/records/Facts';
import { SectionLabel } from '@/ui/SectionLabel';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { clientBook } from '../../clients/book/clientBook';
import { amountIn, formatAmount } from '../../records/money/formatAmount';
import { formatDayMonthYear, parseOrderDateToMs } from '../../records/work/orderDates';
import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { areTermsComplete, editDraft, sendSubletOffer, sharedOf } from '../offers';
import { findScopeConflicts, type SubletOfferDraft } from '../scopes';
import { draftOf, subletDesk } from '../subletDesk';
import { sublets } from '../sublets';
import { Notice } from './Notice';
import { whoMeasured } from './Terms';
import { useSubletTask } from './useSubletTask';

/** Partners take none of these from each other, and Orvanta none from them. */
const charges = ['Vantic', 'FGC', 'Orvanta Sublet Fee', 'Automatic VAT'];

/** What the order's business proposes to the one that is to do the work. */
export function OfferTerms({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const draft = useSlice(subletDesk, draftOf);
  const book = useSlice(clientBook, (now) => now.clients);
  // Serves the texts of the two switch rows: how many measurements and styles there are, and who
  // measured. The switches themselves put just a yes or no into the draft, not these records.
  const shared = sharedOf(order, book);
  // The draft holds the amount as typed text, so amountIn reads it before it is formatted. The
  // same result serves as the first row and as the total, because the charges between them are
  // fixed at zero. A charge above zero would need a real sum here.
  const amount = formatAmount(amountIn(draft.amount));
  // Null when the order has no date that can be read. The line about the client's delivery date is
  // then left out, and nothing counts as late.
  const due = parseOrderDateToMs(order.dueDate);
  // A completion date that can't be read counts as 0, so an empty field raises no warning. With
  // due at 2000, a completion at 3000 is late and one at exactly 2000 is not. This changes the
  // text and its colour; the send button doesn't depend on it.
  const isTooLate = due !== null && (parseOrderDateToMs(draft.completionDate) ?? 0) > due;
  // Takes a part of the draft, so each input names just the field it changes.
  const edit = (edits: Partial<SubletOfferDraft>) => editDraft(workspace, edits);
  return (
    <FormSection
      title="Create Sublet Offer"
      note="Define the commercial and production terms that will be sent to the receiving T/B."
    >
      <MoneyField
        label="PROPOSED SUBLET AMOUNT"
        placeholder="0"
        value={draft.amount}
        onChangeText={(typed) => edit({ amount: typed })}
      />
      <Card style={styles.rule}>
        <SectionLabel>TAILOR-TO-TAILOR FINANCIAL RULE</SectionLabel>
        <Text variant="note" color="softText">
          Sublet attracts no Orvanta fee. The client Order financials remain separate and are not
          copied into or changed by this Sublet.
        </Text>
        <Facts
          tight
          facts={[
            { label: 'Sublet amount', value: amount },
            ...charges.map((label) => ({
              label,
              value: formatAmount(0),
              color: 'done' as const,
            })),
          ]}
          total={{ label: 'Tailor-to-Tailor Offer Total', value: amount }}
        />
      </Card>
      <DateField
        label="COMPLETION DATE"
        earliest={dayOf()}
        value={draft.completionDate}
        onChange={(completionDate) => edit({ completionDate })}
      />
      {due !== null && (
        <Text variant="note" color={isTooLate ? 'warning' : 'mutedText'}>
          {isTooLate
            ? `That is after your client’s delivery date, ${formatDayMonthYear(due)}.`
            : `Your client’s delivery date is ${formatDayMonthYear(due)}. Only you see it.`}
        </Text>
      )}
      <ChipChoices
        caption="MATERIAL RESPONSIBILITY"
        choices={[
          { value: 'originating', label: 'Originating T/B' },
          { value: 'receiving', label: 'Receiving T/B' },
          { value: 'shared', label: 'Shared' },
        ]}
        chosen={draft.materialResponsibility}
        onChoose={(materialResponsibility) => edit({ materialResponsibility })}
      />
      <TextField
        label="HANDOVER METHOD"
        placeholder="e.g. Physical handover at shop"
        value={draft.handoverMethod}
        onChangeText={(handoverMethod) => edit({ handoverMethod })}
      />
      <TextField
        label="RETURN METHOD"
        placeholder="e.g. Return to originating shop"
        value={draft.returnMethod}
        onChangeText={(returnMethod) => edit({ returnMethod })}
      />
      <SectionLabel>PRODUCTION INFORMATION</SectionLabel>
      <Card padded={false}>
        <SwitchRow
          inset
          title="Relevant measurements"
          note={`${shared.measurements.length} measurement record(s) available${whoMeasured(shared.measurements)}`}
          value={draft.includesMeasurements}
          onChange={(includesMeasurements) => edit({ includesMeasurements })}
        />
        <SwitchRow
          inset
          separator
          title="Style references"
          note={`${shared.styles.length} reference(s) available`}
          value={draft.includesStyles}
          onChange={(includesStyles) => edit({ includesStyles })}
        />
      </Card>
      <TextField
        multiline
        label="NOTES"
        placeholder="Production directions, finishing expectations, handling notes..."
        value={draft.notes}
        onChangeText={(notes) => edit({ notes })}
      />
      <SendOffer orderId={order.id} />
    </FormSection>
  );
}

/**
 * Tells whether the offer can go and sends it. It works this out from the draft and the sublets by
 * itself, so OfferTerms passes it nothing but the order's id.
 */
function SendOffer({ orderId }: { orderId: string }) {
  const workspace = useWorkspace();
  const draft = useSlice(subletDesk, draftOf);
  const all = useSlice(sublets, (now) => now.sublets);
  const send = useSubletTask('Sublet Offer Failed', 'Unable to send Sublet offer.');
  // Tested again here although ScopeState shows it as well, because the button must lock when
  // another sublet takes up the same work after the terms were filled in.
  const isTaken = findScopeConflicts(draft, orderId, all).length > 0;
  // Both conditions are needed: complete terms don't make up for a scope that is taken, and a free
  // scope doesn't make up for missing terms.
  const isReady = !isTaken && areTermsComplete(draft);
  // A conflict is named before missing details, since filling in the rest would not unlock the
  // button while the scope is taken. The press hands over the workspace alone, so what is sent has
  // to be in the desk's draft by then. The promise of run is dropped on purpose with void;
  // progress comes back through isBusy.
  return (
    <>
      {isReady ? (
        <Notice title="OFFER READY" color="done" />
      ) : isTaken ? (
        <Notice
          title="SCOPE CONFLICT — OFFER BLOCKED"
          color="dangerText"
          note="Choose a non-overlapping production scope. The same active responsibility cannot be assigned to two child Sublets."
        />
      ) : (
        <Notice
          title="OFFER DETAILS REQUIRED"
          note="Required: proposed amount, completion date, handover method and return method."
        />
      )}
      <Button
        label="Send Sublet Offer"
        busy={send.isBusy}
        disabled={!isReady}
        onPress={() => void send.run(() => sendSubletOffer(workspace))}
      />
    </>
  );
}

const styles = StyleSheet.create({ rule: { gap: spacing.small } });
