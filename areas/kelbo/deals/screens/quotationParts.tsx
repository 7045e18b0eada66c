/*
 * The building blocks of a quotation's display: a version with its terms, the next step for each
 * side, the history and the provider's private draft. They take what they show from their props
 * and hand actions back through callbacks; the only state kept here is whether the history is
 * unfolded. Issued versions and the draft share `QuotedTerms`, so both sides' views of the terms
 * look alike.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';

import type { QuotationDetails, QuotationVersion } from '@/contract/kelbo/quotations';
import type { DealSide } from '@/contract/kelbo/terms';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Text } from '@/ui/Text';
import { Moment, TermsBlock } from './TermsBlock';

/**
 * A status without an entry is shown as it came.
 */
const labels: Record<string, string> = {
  issued: 'Issued',
  accepted: 'Accepted',
  declined: 'Declined',
  superseded: 'Superseded',
};

/**
 * `hasExpired` outranks the status, so an issued version past its time reads "Expired". Left out,
 * it counts as false, as for the versions in the history.
 */
interface VersionProps {
  version: QuotationVersion;
  hasExpired?: boolean;
}

export function Version({
  version: { version, status, terms, decidedAt },
  hasExpired,
}: VersionProps) {
  return (
    <>
      <Text variant="strong">
        {`Version ${version} · ${hasExpired ? 'Expired' : (labels[status] ?? status)}`}
      </Text>
      <QuotedTerms terms={terms} />
      <Moment words="Decision recorded" moment={decidedAt} />
    </>
  );
}

const QuotedTerms = ({ terms }: Pick<QuotationVersion, 'terms'>) => (
  <View>
    <TermsBlock terms={terms} total="Quoted total" />
    <Moment words="Valid until" moment={terms.expiresAt} />
  </View>
);

/**
 * By status, then by side. "expired" has no entry in `labels`, so it must come from the caller as
 * a status of its own.
 */
const nextSteps: Record<string, Record<DealSide, string>> = {
  accepted: {
    buyer:
      'You have accepted. The contract begins with an offer: make one in the bargain, or wait for the business to make it.',
    provider:
      'The customer has accepted. The contract begins with an offer: open the bargain to make it.',
  },
  expired: {
    buyer: 'It can’t be accepted any more. The business can issue a new one.',
    provider: 'The customer can’t accept it any more. Issue a new one to go on.',
  },
};

/** What a side can do about a quotation that is no longer open. */
export function NextStep({ side, status }: { side: DealSide; status: string }) {
  // A status without an entry, such as "issued" or "declined", gives undefined, and nothing is
  // rendered.
  const step = nextSteps[status]?.[side];
  return step && <Text color="softText">{step}</Text>;
}

interface OlderVersionsProps {
  details: QuotationDetails;
  /** Beside the button that shows them. */
  children: ReactNode;
}

export function OlderVersions({ details: { versions, legacy }, children }: OlderVersionsProps) {
  const [isShown, setShown] = useState(false);
  // The first version is left out, as the history is meant for the others: of versions 3, 2 and 1
  // in this order it shows 2 and 1. With one version or none there is no button.
  const [, ...older] = versions;
  return (
    <>
      <ButtonRow>
        {children}
        {older.length > 0 && (
          <Button
            compact
            kind="outlined"
            label={isShown ? 'Hide quotation history' : 'View quotation history'}
            onPress={() => setShown(!isShown)}
          />
        )}
      </ButtonRow>
      {isShown && older.map((one) => <Version key={one.version} version={one} />)}
      {legacy.map(({ id, currency, status }) => (
        <Text key={id} variant="note" color="mutedText">
          {`Earlier quotation · ${currency} · ${status}`}
        </Text>
      ))}
    </>
  );
}

/**
 * `details` may hold no draft and no currency. Without a currency a note takes the place of the
 * edit button.
 */
interface DraftProps {
  details: QuotationDetails;
  isEditing: boolean;
  /** Somebody else has saved it since the form was opened. */
  isNewer: boolean;
  disabled: boolean;
  onIssue: () => void;
  onEdit: () => void;
}

/** What only the provider sees. */
export function Draft({ details, isEditing, isNewer, disabled, onIssue, onEdit }: DraftProps) {
  // This currency is the one a quotation needs now. A draft in another one can be edited but not
  // issued.
  const { draft, currency, versions } = details;
  // The open form stands in for the draft, unless somebody else has saved a newer one. That one is
  // then shown for comparison, without buttons.
  if (isEditing && !isNewer) return null;
  // Matters only while there is no draft, since an existing one always says "Edit draft".
  const next = versions.length ? 'Draft revision' : 'Create draft';
  return (
    <>
      {draft && (
        <>
          <Text variant="strong">Private draft</Text>
          <QuotedTerms terms={draft} />
        </>
      )}
      {!isEditing && draft && (
        <Button
          label="Issue quotation"
          disabled={disabled || draft.currency !== currency}
          onPress={onIssue}
        />
      )}
      {!isEditing &&
        (currency ? (
          <Button
            compact
            kind="outlined"
            label={draft ? 'Edit draft' : next}
            disabled={disabled}
            onPress={onEdit}
          />
        ) : (
          <Text variant="note" color="mutedText">
            A finance currency is required to prepare a quotation.
          </Text>
        ))}
    </>
  );
}
