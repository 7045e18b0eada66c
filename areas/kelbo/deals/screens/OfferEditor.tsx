/*
 * Lets one side write an offer in a bargain: a first offer on the terms of a quotation, or a
 * counteroffer with terms of its own. `useOfferDraft` keeps what is typed and `begin` fills it;
 * `OfferEditor` needs such a draft and sends it through the bargain record. A null `quoteVersion`
 * in the draft marks a counteroffer and decides both the form shown and the action sent. The draft
 * is dropped after a successful send or on cancel, so a failed send leaves the typed text in
 * place.
 */
import { StyleSheet } from 'react-native';

import { type BargainDetails, bargainCounter, bargainStart } from '@/contract/kelbo/bargains';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { FieldGroup } from '@/ui/forms/FieldGroup';
import { IntoView } from '@/ui/ShowPart';
import { spacing } from '@/ui/theme';
import { actInKelboCapacity } from '../../service/kelboService';
import { draftName } from '../../workspace/desk';
import { useDesk } from '../../workspace/screens/useDesk';
import { actingOf, type openRecord } from '../record';
import { type CommercialTermsForm, draftTerms, parseKelboExpiry, startForm } from '../terms';
import { CommercialTermsEditor, ExpiryField } from './CommercialTermsEditor';

interface OfferDraft {
  form: CommercialTermsForm;
  currency: string;
  /** The offer that the person has seen; 0 before the first one. */
  version: number;
  /** A first offer has the terms of this quotation. Null for a counteroffer. */
  quoteVersion: number | null;
}

/** What this side is about to offer. */
export function useOfferDraft({ caseId, side, quote, versions: [current] }: BargainDetails) {
  const name = draftName(useDesk(), `offer:${caseId}:${side}`);
  const [draft, setDraft, dropDraft] = useDraft<OfferDraft | null>(name, null);

  // With quotation version 3 and no offer yet, a first offer starts with `version` 0 and
  // `quoteVersion` 3. A counter to offer 2 starts with 2 and null. If the needed quotation or
  // offer doesn't exist, no draft is opened.
  function begin(isFirst: boolean) {
    const latest = current && { ...current.terms, expiresAt: current.expiresAt };
    const terms = isFirst ? quote?.terms : latest;
    if (!terms) return;
    setDraft({
      form: startForm(terms.currency, terms),
      currency: terms.currency,
      version: current?.version ?? 0,
      quoteVersion: isFirst ? (quote?.version ?? null) : null,
    });
  }
  return { draft, setDraft, dropDraft, begin };
}

interface OfferEditorProps extends Omit<ReturnType<typeof useOfferDraft>, 'draft' | 'begin'> {
  draft: OfferDraft;
  deal: Pick<BargainDetails, 'caseId' | 'side'>;
  record: ReturnType<typeof openRecord<BargainDetails>>;
  isLoading: boolean;
  isBusy: boolean;
}

export function OfferEditor(props: OfferEditorProps) {
  const { draft, setDraft, dropDraft, deal, record, isLoading, isBusy } = props;
  const { form, currency, version, quoteVersion } = draft;
  const acting = actingOf(useDesk());
  const isCounter = quoteVersion === null;
  const isBlocked = isLoading || isBusy;

  async function counter() {
    const terms = draftTerms(form, currency);
    const isSent = await record.send(
      ['bargain.counter', version, terms],
      async (requestId) => {
        const move = { ...deal, expectedVersion: version, requestId, terms };
        // Must come before `dropDraft`: if this throws, the typed terms remain for another try.
        await actInKelboCapacity(acting, bargainCounter, move);
        dropDraft();
      },
      'Counteroffer sent.',
    );
    const newest = record.store.getState().value?.versions[0];
    // Who reads now that there is another offer can answer that one with what they have typed.
    if (!isSent && newest && newest.side !== deal.side) {
      // Only the version moves on; the typed form stays. If offer 2 was seen and the other side
      // has meanwhile made offer 3, the next send expects 3.
      setDraft((open) => open && { ...open, version: newest.version });
    }
  }

  async function start(fromQuote: number) {
    // The other terms stay those of the quotation, so its version and the expiry are enough. The
    // expiry is turned from typed local time into a UTC string.
    const terms = {
      quoteVersion: fromQuote,
      expiresAt: parseKelboExpiry(form.expiresAt).toISOString(),
    };
    await record.send(
      ['bargain.start', version, terms],
      async (requestId) => {
        const move = { ...deal, expectedVersion: version, requestId, ...terms };
        await actInKelboCapacity(acting, bargainStart, move);
        dropDraft();
      },
      'Offer sent.',
    );
  }

  // Both functions are async, so an error thrown while the typed text is parsed also arrives as a
  // rejection, for `refuse` to handle.
  const send = () => (isCounter ? counter() : start(quoteVersion)).catch(record.refuse);
  // A change that arrives after the draft was dropped leaves it null instead of bringing it back.
  const change = (changed: (now: CommercialTermsForm) => CommercialTermsForm) =>
    setDraft((open) => open && { ...open, form: changed(open.form) });
  return (
    <IntoView style={styles.editor}>
      {isCounter ? (
        <CommercialTermsEditor
          form={form}
          setForm={change}
          currency={currency}
          disabled={isBlocked}
        />
      ) : (
        <FieldGroup>
          <ExpiryField
            value={form.expiresAt}
            onChange={(expiresAt) => change((now) => ({ ...now, expiresAt }))}
          />
        </FieldGroup>
      )}
      <Button
        label={isCounter ? 'Send counteroffer' : 'Send first offer'}
        busy={isBusy}
        disabled={isLoading && !isBusy}
        onPress={() => void send()}
      />
      <Button
        compact
        kind="outlined"
        label="Cancel editing offer"
        disabled={isBlocked}
        onPress={dropDraft}
      />
    </IntoView>
  );
}

const styles = StyleSheet.create({ editor: { gap: spacing.snug } });
