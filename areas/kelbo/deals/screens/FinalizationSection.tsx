/*
 * Shows what remains between two signatures and a finalized agreement, and lets the user nominate
 * a witness and finalize. The completion state is loaded through `useRecord`; nominating and
 * finalizing run as changes on that same record, so one state drives the status line, the notices
 * and the buttons. Which steps are offered follows from the `canNominate` and `canFinalize` flags
 * of that state, not from rules worked out here. Finalizing takes two presses, and its success is
 * passed on to the parent and the desk.
 */
import { useState } from 'react';
import { View } from 'react-native';

import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { shortIds } from '@/base/inWords';
import {
  type AgreementCompletionState,
  completionStateOf,
  finalizeAgreement,
  nominateWitness,
} from '@/contract/kelbo/agreements';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Text } from '@/ui/Text';
import { actInKelboCapacity } from '../../service/kelboService';
import { Divider } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { type DraftSectionProps, stepsOn } from '../draftSteps';
import { actingOf } from '../record';
import { isReviewOpen } from './SigningSection';
import { useRecord } from './useRecord';
import { WitnessPicker } from './WitnessPicker';

/**
 * The first match wins, so the order runs from the furthest step back to the earliest. With both
 * `witnessedAt` and `matchedWitness` set, the answer is that the confirmation is recorded; with
 * those two tests swapped, it would still speak of waiting.
 */
function witnessStatus(state: AgreementCompletionState): string {
  if (state.witnessedAt) return 'Witness confirmation recorded';
  if (state.matchedWitness) return 'Waiting for the nominated witness to confirm';
  if (state.witnessReady) return 'Witness requirement satisfied';
  if (state.ownNomination) return 'Waiting for both parties to nominate the same witness';
  return 'Both parties can nominate the same independent witness.';
}

/** After both signatures: the witness, and the end. */
export function FinalizationSection({ agreement, onChanged }: DraftSectionProps) {
  const desk = useDesk();
  const acting = actingOf(desk);
  const on = stepsOn(
    desk,
    agreement,
    'This agreement changed. Reload it to see the current draft.',
  );
  const [isConfirming, setConfirming] = useState(false);
  const source = {
    load: () => on.read(completionStateOf),
    failure: 'Agreement finalization is unavailable.',
    keepsLast: true,
  };
  const { record, value, message, isBlocked, isBusy } = useRecord(source, agreement.progress);
  const version = agreement.agreementVersion;

  // The contact's `ovUserId` goes out as `witnessUserId`, beside the confirmation fields of the
  // draft on screen. The picker takes a result other than null as success.
  const nominate = ({ ovUserId: witnessUserId }: LocalContact) =>
    record.change(() =>
      on.check(actInKelboCapacity(acting, nominateWitness, { ...on.confirmation, witnessUserId })),
    );

  async function finalize() {
    const state = await record.change(() =>
      on.check(actInKelboCapacity(acting, finalizeAgreement, on.confirmation)),
    );
    // The question closes whatever state the change returned, but the rest goes on only with a
    // `finalizedAt` in it: a null result, or an agreement that is still open, reloads nothing.
    setConfirming(false);
    if (!state?.finalizedAt) return;
    // The work that has come of it is in the lists.
    await Promise.all([onChanged(), desk.load()]);
  }

  // Once loaded, the section stays hidden with 0 or 1 signatures and appears with 2. Before that
  // it is hidden too, unless there is a message: then a failed load still shows its words and the
  // refresh button.
  if (value ? value.partySignatures < 2 : message === '') return null;
  return (
    <>
      <Divider />
      <Text variant="strong">Witness and finalization</Text>
      <StepMessage message={message} />
      {value && (
        <>
          <Text variant="note" color="softText">
            {witnessStatus(value)}
          </Text>
          {!value.witnessedAt && (
            <View>
              <Named side="Buyer" witness={value.buyerWitness} />
              <Named side="Provider" witness={value.providerWitness} />
            </View>
          )}
          {!value.feeReady && (
            <Text variant="note" color="pending">
              The fee breakdown must be confirmed before finalization.
            </Text>
          )}
          {isReviewOpen(value.ccStatus) && (
            <Text variant="note" color="pending">
              Ridaviv Ozozaz review is blocking finalization.
            </Text>
          )}
          {value.finalizedAt !== '' && <Final state={value} />}
          {value.canNominate && (
            <WitnessPicker
              begin={value.ownNomination ? 'Change witness nomination' : 'Nominate witness'}
              version={version}
              isBusy={isBusy}
              disabled={isBlocked}
              onNominate={async (contact) => (await nominate(contact)) !== null}
            />
          )}
          {value.canFinalize && !isConfirming && (
            <Button
              label="Finalize agreement"
              disabled={isBlocked}
              onPress={() => setConfirming(true)}
            />
          )}
          {value.canFinalize && isConfirming && (
            <Confirmation
              sentence={`Finalize draft version ${version} and preserve its evidence in Ledmor.`}
              action="Confirm finalization"
              cancelLabel="Cancel finalization"
              isBusy={isBusy}
              onConfirm={() => void finalize()}
              onCancel={() => setConfirming(false)}
            />
          )}
        </>
      )}
      <Button
        compact
        kind="outlined"
        label="Refresh finalization status"
        disabled={isBlocked}
        onPress={() => void record.load()}
      />
    </>
  );
}

const Named = ({ side, witness }: { side: string; witness: string }) => (
  <Text variant="note" color="mutedText">
    {witness ? `${side} has named ${witness}` : `${side} has named nobody yet`}
  </Text>
);

/**
 * Shown as soon as `finalizedAt` is not empty. The record ID is shortened for reading, while the
 * evidence hash is printed in full so that it can be compared.
 */
const Final = ({ state: { ledmorId, packageHash } }: { state: AgreementCompletionState }) => (
  <>
    <Banner message="Agreement finalized" />
    <Text variant="note" color="softText">{`Ledmor record ${shortIds(ledmorId)}`}</Text>
    <Text variant="caption" color="mutedText">{`Evidence hash ${packageHash}`}</Text>
  </>
);
