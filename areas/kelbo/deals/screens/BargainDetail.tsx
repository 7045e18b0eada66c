import { useState } from 'react';
import { StyleSheet } from 'react-native';

import {
  type BargainDetails,
  bargainAccept,
  bargainCounter,
  bargainReject,
  bargainStart,
  bargainWithdraw,
} from '@/contract/kelbo/bargains';
import { useDraft } from '@/store/useDraft';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Confirmation } from '@/ui/forms/Confirmation';
import { FieldGroup } from '@/ui/forms/FieldGroup';
import { IntoView } from '@/ui/ShowPart';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { actInKelboCapacity } from '../../service/kelboService';
import { draftName } from '../../workspace/desk';
import { useDesk } from '../../workspace/screens/useDesk';
import { actingOf, type openRecord } from '../record';
import { type CommercialTermsForm, draftTerms, money, parseKelboExpiry, startForm } from '../terms';
import { CommercialTermsEditor, ExpiryField } from './CommercialTermsEditor';
import { DealLink } from './DealLink';
import { DealHead } from './DealList';
import { isOpenOffer, OfferBlock } from './OfferBlock';
import { TermsBlock } from './TermsBlock';
import { useHasPassed } from './useRecord';

const answers = {
  accept: { action: bargainAccept, name: 'Accept offer', success: 'Offer accepted.' },
  reject: { action: bargainReject, name: 'Reject offer', success: 'Offer rejected.' },
  withdraw: { action: bargainWithdraw, name: 'Withdraw offer', success: 'Offer withdrawn.' },
};

interface Pending {
  answer: keyof typeof answers;
  /** The offer that the person has seen. */
  version: number;
}

interface Editing {
  form: CommercialTermsForm;
  currency: string;
  /** The offer that the person has seen; 0 before the first one. */
  version: number;
  /** A first offer has the terms of this quotation. Null for a counteroffer. */
  quoteVersion: number | null;
}

interface BargainDetailProps {
  detail: BargainDetails;
  record: ReturnType<typeof openRecord<BargainDetails>>;
  isLoading: boolean;
  isBusy: boolean;
}

export function BargainDetail({ detail, record, isLoading, isBusy }: BargainDetailProps) {
  const desk = useDesk();
  const acting = actingOf(desk);
  const [asked, setAsked] = useState<Pending | null>(null);
  const [showsHistory, setShowsHistory] = useState(false);
  const { caseId, side, quote, versions, acceptedOffer } = detail;
  const [current, ...older] = versions;
  // Nobody confirms an answer to an offer that another one has replaced.
  const pending = asked?.version === current?.version ? asked : null;
  const [editing, setEditing, dropEditing] = useDraft<Editing | null>(
    draftName(desk, `offer:${caseId}:${side}`),
    null,
  );
  const hasPassed = useHasPassed(current?.expiresAt);
  const hasExpired = current !== undefined && isOpenOffer(current) && hasPassed;
  const isBlocked = isLoading || isBusy;
  const deal = { caseId, side };

  function edit(isFirst: boolean) {
    const latest = current && { ...current.terms, expiresAt: current.expiresAt };
    const terms = isFirst ? quote?.terms : latest;
    if (!terms) return;
    setEditing({
      form: startForm(terms.currency, terms),
      currency: terms.currency,
      version: current?.version ?? 0,
      quoteVersion: isFirst ? (quote?.version ?? null) : null,
    });
  }

  async function offer({ form, currency, version, quoteVersion }: Editing) {
    try {
      const move = { ...deal, expectedVersion: version };
      if (quoteVersion === null) {
        const terms = draftTerms(form, currency);
        const isSent = await record.send(
          ['bargain.counter', version, terms],
          async (requestId) => {
            await actInKelboCapacity(acting, bargainCounter, { ...move, requestId, terms });
            dropEditing();
          },
          'Counteroffer sent.',
        );
        const newest = record.store.getState().value?.versions[0];
        // Who reads now that there is another offer can answer that one with what they have typed.
        if (!isSent && newest && newest.side !== side) {
          setEditing((open) => open && { ...open, version: newest.version });
        }
      } else {
        const start = { quoteVersion, expiresAt: parseKelboExpiry(form.expiresAt).toISOString() };
        await record.send(
          ['bargain.start', version, start],
          async (requestId) => {
            await actInKelboCapacity(acting, bargainStart, { ...move, ...start, requestId });
            dropEditing();
          },
          'Offer sent.',
        );
      }
    } catch (error) {
      record.refuse(error);
    }
  }

  async function confirm({ answer, version }: Pending) {
    const { action, success } = answers[answer];
    await record.send(
      [answer, version],
      (requestId) =>
        actInKelboCapacity(acting, action, { ...deal, requestId, expectedVersion: version }),
      success,
    );
    setAsked(null);
  }

  const ask = (answer: Pending['answer'], isMain = false) =>
    current && (
      <Button
        compact={!isMain}
        kind={isMain ? 'filled' : 'outlined'}
        label={answers[answer].name}
        disabled={isBlocked}
        onPress={() => setAsked({ answer, version: current.version })}
      />
    );
  const isIdle = !editing && !pending;
  return (
    <>
      <DealHead {...detail} />
      {current && <OfferBlock offer={current} hasExpired={hasExpired} />}
      {!current && quote && (
        <>
          <Text variant="strong">{`Quotation version ${quote.version}`}</Text>
          <TermsBlock terms={quote.terms} total="Offer total" />
        </>
      )}
      {acceptedOffer && (
        <>
          <Banner
            message={`Accepted offer ${acceptedOffer.version} is recorded for agreement drafting.`}
          />
          <DealLink isMain to="agreement" deal={deal} disabled={isBlocked} />
        </>
      )}
      {older.length > 0 && (
        <Button
          compact
          kind="outlined"
          label={showsHistory ? 'Hide offer history' : 'View offer history'}
          onPress={() => setShowsHistory(!showsHistory)}
        />
      )}
      {showsHistory && older.map((one) => <OfferBlock key={one.version} offer={one} />)}
      {isIdle && detail.canStart && (
        <Button label="Start from quotation" disabled={isBlocked} onPress={() => edit(true)} />
      )}
      {isIdle && !hasExpired && (
        <>
          {detail.canRespond && ask('accept', true)}
          {detail.canCounter && (
            <Button
              compact
              kind="outlined"
              label="Make counteroffer"
              disabled={isBlocked}
              onPress={() => edit(false)}
            />
          )}
          {detail.canRespond && ask('reject')}
          {detail.canWithdraw && ask('withdraw')}
        </>
      )}
      {editing && (
        <IntoView style={styles.offer}>
          {editing.quoteVersion === null ? (
            <CommercialTermsEditor
              form={editing.form}
              setForm={(change) =>
                setEditing((open) => open && { ...open, form: change(open.form) })
              }
              currency={editing.currency}
              disabled={isBlocked}
            />
          ) : (
            <FieldGroup>
              <ExpiryField
                value={editing.form.expiresAt}
                onChange={(expiresAt) =>
                  setEditing((open) => open && { ...open, form: { ...open.form, expiresAt } })
                }
              />
            </FieldGroup>
          )}
          <Button
            label={editing.quoteVersion === null ? 'Send counteroffer' : 'Send first offer'}
            busy={isBusy}
            disabled={isLoading && !isBusy}
            onPress={() => void offer(editing)}
          />
          <Button
            compact
            kind="outlined"
            label="Cancel editing offer"
            disabled={isBlocked}
            onPress={dropEditing}
          />
        </IntoView>
      )}
      {pending && current && (
        <Confirmation
          sentence={`${answers[pending.answer].name} ${pending.version} for ${money(current.terms.amountMinor, current.terms.currency)}?`}
          action={`Confirm ${answers[pending.answer].name.toLowerCase()}`}
          cancelLabel="Cancel offer action"
          isBusy={isBusy}
          isDisabled={hasExpired}
          onConfirm={() => void confirm(pending)}
          onCancel={() => setAsked(null)}
        />
      )}
      <Button
        compact
        kind="outlined"
        label="Reload bargain"
        disabled={isBlocked}
        onPress={() => {
          dropEditing();
          setAsked(null);
          void record.load();
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({ offer: { gap: spacing.snug } });
