/*
 * Shows the form for a new case in a sheet, for as long as the cases store holds a problemReport.
 * That entry brings the transaction and its type; the user adds a reason, a description and a
 * wanted outcome, kept as a draft. Creating sends the draft to createDisputeCase and then drops
 * it, while closing the sheet goes through resetProblemReport.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { timeOf } from '@/base/fields';
import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ChipChoices, Choices } from '@/ui/forms/Choices';
import { Facts } from '@/ui/records/Facts';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import type { TransactionType } from '../../records/proof/evidence';
import { summaryOf, type Transaction } from '../../records/proof/transactions';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { cases, createDisputeCase, resetProblemReport } from '../cases';
import { describeEligibility, eligibility, transactionKey } from '../eligibility';
import { issues, remedies } from '../problems';
import { Note } from './Note';

/** Opens a case about one order or purchase. */
export function ReportProblemModal() {
  const workspace = useWorkspace();
  // This entry opens and closes the sheet. The form is keyed by the transaction's ID, so another
  // transaction starts with a fresh form rather than the last one's state.
  const report = useSlice(cases, (now) => now.problemReport);
  return (
    <Sheet
      visible={report !== null}
      title="Report a Problem"
      onClose={() => resetProblemReport(workspace)}
    >
      {report && <ReportForm key={report.transaction.id} {...report} />}
    </Sheet>
  );
}

interface ReportFormProps {
  type: TransactionType;
  transaction: Transaction;
}

/**
 * Empty strings mean that nothing is chosen or written yet.
 */
const emptyReport = { reason: '', outcome: '', description: '' };

function ReportForm({ type, transaction }: ReportFormProps) {
  const workspace = useWorkspace();
  // Type and ID together name the draft, so an order and a purchase with the same ID don't share
  // one.
  const [report, setReport, dropReport] = useDraft(
    `problem:${type}:${transaction.id}`,
    emptyReport,
  );
  const creation = useTask('Unable to create the Tovrin case.');
  // Undefined as long as the store has no entry for this transaction; describeEligibility is given
  // it either way.
  const found = useSlice(
    eligibility,
    (now) => now.transactionEligibility[transactionKey(type, transaction.id)],
  );
  const create = () =>
    creation.run(async () => {
      // Only the user's three fields go along, not the transaction. When the call fails, the next
      // line is skipped and the text stays for another try.
      await createDisputeCase(workspace, report);
      dropReport();
    });
  const change = (changes: Partial<typeof report>) => {
    // An edit clears the last attempt, whose error would no longer fit what is written.
    creation.clear();
    // Merges into the draft, so each field can be changed by itself.
    setReport({ ...report, ...changes });
  };
  const { reference, garment, businessName } = summaryOf(transaction);
  // A falsy time is shown as 'Not yet confirmed' below instead of being formatted.
  const received = timeOf(transaction.receiptConfirmedAt);
  return (
    <View style={styles.form}>
      <Text variant="note" color="mutedText">
        {type === 'market' ? 'Market Purchase' : 'Tailoring Order'} · transaction-linked Tovrin
        intake
      </Text>
      <Note title="Transaction automatically attached">
        <Facts
          facts={[
            { label: 'Reference', value: reference },
            { label: 'Garment', value: garment },
            { label: 'T/B', value: businessName },
            {
              label: 'Receipt',
              value: received ? formatMoment(received) : 'Not yet confirmed',
            },
          ]}
        />
        <Text variant="note" color="softText">
          {describeEligibility(type, transaction, found)}
        </Text>
      </Note>
      <ChipChoices
        caption="What went wrong?"
        choices={issues[type]}
        chosen={report.reason}
        onChoose={(reason) => change({ reason })}
      />
      <TextField
        multiline
        label="Describe the problem"
        placeholder="Explain what happened, what you observed, and anything Tovrin should know..."
        maxLength={4000}
        value={report.description}
        onChangeText={(description) => change({ description })}
      />
      <Text variant="overline" color="mutedText">
        Requested outcome
      </Text>
      <Choices
        choices={remedies[type]}
        chosen={report.outcome}
        onChoose={(outcome) => change({ outcome })}
      />
      {creation.problem !== '' && <Banner kind="error" message={creation.problem} />}
      <Note
        title="Tovrin case creation"
        text="Submitting creates the authoritative Tovrin parent case immediately. Tovrin becomes aware at creation; no second Tovrin submission is required."
      />
      <Button label="Create Tovrin Case" busy={creation.isBusy} onPress={() => void create()} />
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: spacing.medium },
});
