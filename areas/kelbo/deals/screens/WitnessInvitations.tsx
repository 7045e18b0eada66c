/*
 * Lists the agreements this person is asked to witness, and opens one at a time to read it and
 * confirm as witness. `openCase` decides between the list and the single invitation. The list and
 * the opened agreement are loaded separately, so going back first refreshes the list to take in a
 * signature just recorded. Each call to the contract is made with `asOneself`.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatMoment } from '@/base/dates';
import { PlainFailure } from '@/base/failure';
import { shortIds } from '@/base/inWords';
import {
  type WitnessAgreement,
  type WitnessInvitation,
  witnessDetails,
  witnessList,
  witnessSign,
} from '@/contract/kelbo/agreements';
import { useList } from '@/store/useList';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { actInKelboCapacity, asOneself } from '../../service/kelboService';
import { PanelCard } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { identityOf } from '../draftSteps';
import { sideLabel } from './DealList';
import { TermsBlock } from './TermsBlock';
import { useRecord } from './useRecord';

/**
 * Shared by the list, the way back and the opened agreement, so a failure reads the same wherever
 * it happens.
 */
const failure = 'Witness invitations are unavailable.';

/** The agreements for which both sides want this person as witness. */
export function WitnessInvitations() {
  const { onNews } = useDesk();
  // `onNews` from the desk is what the list watches, besides being refreshed by the button and by
  // `goBack`.
  const list = useList<WitnessInvitation>({
    load: () => actInKelboCapacity(asOneself, witnessList),
    watch: onNews,
    failure,
  });
  const { rows, status, problem } = useStore(list.store);
  // The case ID of the open invitation, or "" while the list shows.
  const [openCase, setOpenCase] = useState('');
  // Runs only the way back, so its problem is kept apart from the list's own.
  const task = useTask(failure);

  /** The invitation stays open until the list is there. */
  const goBack = () =>
    task.run(async () => {
      await list.refresh();
      // Read from the store itself, since `status` and `problem` above still belong to the render
      // in which the button was pressed.
      const now = list.store.getState();
      // A refresh that fails shows in the list's status. Throwing turns it into the task's problem
      // and skips closing the invitation.
      if (now.status !== 'ready') throw new PlainFailure(now.problem);
      setOpenCase('');
    });
  const isBusy = task.isBusy || status === 'loading';
  // With an invitation open, only a failed way back is told here; the invitation shows messages of
  // its own.
  const message = openCase ? task.problem : problem;
  return (
    <PanelCard>
      <Text variant="strong">Witness invitations</Text>
      <StepMessage message={message} />
      {openCase ? (
        <>
          <Button
            compact
            kind="outlined"
            label="Back to witness invitations"
            busy={task.isBusy}
            onPress={() => void goBack()}
          />
          <Invitation caseId={openCase} />
        </>
      ) : (
        <>
          {status === 'ready' && rows.length === 0 && (
            <Text variant="note" color="mutedText">
              No witness invitations.
            </Text>
          )}
          {rows.map(({ caseId, subject, agreementVersion, witnessed }) => (
            <View key={caseId} style={styles.invitation}>
              <Text variant="strong">{subject}</Text>
              <Text variant="note" color="mutedText">
                {`Draft version ${agreementVersion}${witnessed ? ' · Witnessed' : ''}`}
              </Text>
              <Button
                compact
                kind="outlined"
                label="Open witness invitation"
                accessibilityLabel={`Open witness invitation: ${subject}`}
                disabled={isBusy}
                onPress={() => setOpenCase(caseId)}
              />
            </View>
          ))}
          <Button
            compact
            kind="outlined"
            label="Refresh witness invitations"
            disabled={isBusy}
            onPress={() => void list.refresh()}
          />
        </>
      )}
    </PanelCard>
  );
}

/**
 * Its record is bound to the `caseId` of the first render. That holds because one invitation can
 * only be left for another by way of the list, which unmounts this component.
 */
function Invitation({ caseId }: { caseId: string }) {
  // No revision is given, so the agreement is read again only by the reload button or through a
  // change.
  const { record, value, message, isBlocked, isBusy } = useRecord({
    load: () => actInKelboCapacity(asOneself, witnessDetails, { caseId }),
    failure,
    keepsLast: true,
  });
  // Counts only together with `canWitness`: once a reading takes that away, the confirmation
  // disappears as well.
  const [isConfirming, setConfirming] = useState(false);

  // Takes the agreement that is on the screen, so the signature goes to the version the witness
  // has read.
  async function sign(shown: WitnessAgreement) {
    // `as const` keeps the type at `true`; without it the property would widen to boolean.
    const request = { caseId, ...identityOf(shown), confirmed: true as const };
    const signed = await record.change(() => actInKelboCapacity(asOneself, witnessSign, request));
    // After a failure the confirmation stays open for another try, with the reason above it.
    if (signed) setConfirming(false);
  }
  // The confirmation closes first, because the text may be another one after reloading and has to
  // be confirmed anew.
  function reload() {
    setConfirming(false);
    void record.load();
  }
  return (
    <>
      <StepMessage message={message} />
      {value && <WitnessedText agreement={value} />}
      {value?.canWitness && !isConfirming && (
        <Button
          label="Confirm as witness"
          disabled={isBlocked}
          onPress={() => setConfirming(true)}
        />
      )}
      {value?.canWitness && isConfirming && (
        <Confirmation
          sentence="I witnessed the buyer and provider sign this exact agreement version."
          subject={`Draft version ${value.agreementVersion}`}
          action="Record witness signature"
          cancelLabel="Cancel witness confirmation"
          isBusy={isBusy}
          onConfirm={() => void sign(value)}
          onCancel={() => setConfirming(false)}
        />
      )}
      <Button
        compact
        kind="outlined"
        label="Reload witness agreement"
        disabled={isBlocked}
        onPress={reload}
      />
    </>
  );
}

/**
 * Shows the terms together with who signed them and when, which is what the witness vouches for.
 */
function WitnessedText({ agreement }: { agreement: WitnessAgreement }) {
  // `witnessedAt` is "" until this has been witnessed. `signers` are keyed by side, so a side may
  // appear only once.
  const { caseId, subject, agreementVersion, terms, signers, witnessedAt } = agreement;
  return (
    <>
      <Text variant="heading">{subject}</Text>
      <Text variant="caption" color="mutedText">{`Case ID ${shortIds(caseId)}`}</Text>
      <Text variant="note" color="softText">{`Draft version ${agreementVersion}`}</Text>
      <TermsBlock terms={terms} total="Agreed total" />
      {signers.map(({ side, name, signedAt }) => (
        <Text key={side} variant="note">
          {`${sideLabel(side)} signature · ${name || 'Orvanta account'} · ${formatMoment(signedAt)}`}
        </Text>
      ))}
      {witnessedAt !== '' && <Banner message="Witness confirmation recorded" />}
    </>
  );
}

const styles = StyleSheet.create({ invitation: { gap: spacing.small } });
