/*
 * Shows one bargain and lets a person answer its current offer or write another. An answer takes
 * two moves: a button notes the answer with the offer's version, and a confirmation sends it
 * through the record, which then reads the bargain again. Writing an offer runs through a draft
 * that the editor shows. While a draft or a question is open, the buttons that would begin another
 * are hidden.
 */
import { useState } from 'react';

import {
  type BargainDetails,
  bargainAccept,
  bargainReject,
  bargainWithdraw,
} from '@/contract/kelbo/bargains';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Text } from '@/ui/Text';
import { actInKelboCapacity } from '../../service/kelboService';
import { useDesk } from '../../workspace/screens/useDesk';
import { actingOf, type openRecord } from '../record';
import { money } from '../terms';
import { DealLink } from './DealLink';
import { DealHead } from './DealList';
import { isOpenOffer, OfferBlock } from './OfferBlock';
import { OfferEditor, useOfferDraft } from './OfferEditor';
import { TermsBlock } from './TermsBlock';
import { useHasPassed } from './useRecord';

/**
 * The name serves as button label and in the confirmation: 'Accept offer' becomes "Accept offer 3
 * for …?" and "Confirm accept offer".
 */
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

/**
 * `detail` is the value held by `record`, already known not to be null. Steps go through `record`,
 * and their result comes back as a new `detail`.
 */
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
  // The first version counts as the current offer, so the order of the list matters. If somebody
  // is asked about version 3 and following brings version 4, the question disappears though
  // `asked` is still set. Without any offer, `current` is undefined and the quotation is shown
  // instead.
  const [current, ...older] = versions;
  // Nobody confirms an answer to an offer that another one has replaced.
  const pending = asked?.version === current?.version ? asked : null;
  const { draft, begin, ...drafting } = useOfferDraft(detail);
  const hasPassed = useHasPassed(current?.expiresAt);
  // Needs both an open offer and a passed time, so one that is already closed isn't marked as
  // expired. Expiry hides the answers and the counteroffer, and disables a confirmation that is
  // already on screen.
  const hasExpired = current !== undefined && isOpenOffer(current) && hasPassed;
  const isBlocked = isLoading || isBusy;
  const deal = { caseId, side };

  // The answer and version identify the request: accepting version 3 again after a failure repeats
  // the same request id. expectedVersion tells the server which offer the person saw. `send`
  // reports a refusal as false, so the question closes then too, and the reason stands in the
  // record's message.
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

  // Notes the version at the moment of pressing, which is what later lets a replaced offer cancel
  // the question. Without an offer there is no button.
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
  // Expiry isn't part of this, so starting from the quotation stays possible where the server
  // allows it. The confirmation takes its version from the question and its amount from the
  // current offer; they belong together because a question about another version isn't shown.
  const isIdle = !draft && !pending;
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
        <Button label="Start from quotation" disabled={isBlocked} onPress={() => begin(true)} />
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
              onPress={() => begin(false)}
            />
          )}
          {detail.canRespond && ask('reject')}
          {detail.canWithdraw && ask('withdraw')}
        </>
      )}
      {draft && (
        <OfferEditor
          draft={draft}
          {...drafting}
          deal={deal}
          record={record}
          isLoading={isLoading}
          isBusy={isBusy}
        />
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
          // The draft and the question were made for the bargain as it was, so both go before the
          // new one is read.
          drafting.dropDraft();
          setAsked(null);
          void record.load();
        }}
      />
    </>
  );
}
