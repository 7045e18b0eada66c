/*
 * Lists the credentials of a shared biography, each with an icon and a line that says how far it
 * has been checked. `trustOf` passes the two status fields to `mirelTrustLabel` under the names it
 * expects, and the result sets wording, icon and colour together.
 */
import { StyleSheet, View } from 'react-native';

import { mirelTrustLabel } from '@/contract/biography/presentation';
import type { MirelContactBiography } from '@/contract/biography/records';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';

/**
 * Without null, so a caller has to make sure that there is a biography before rendering the list.
 */
type Biography = NonNullable<MirelContactBiography['biography']>;
type Indicator = Biography['credentialIndicators'][number];

function trustOf({ verificationStatus, attestationStatus }: Indicator) {
  const trust = mirelTrustLabel({
    verification_status: verificationStatus,
    attestation_status: attestationStatus,
  });
  // Compares the exact wording, so a changed label in `mirelTrustLabel` would silently lose the
  // addition. "Community attested" becomes "Community attested · not independently verified"; any
  // other text passes unchanged.
  const isAttested = trust.text === 'Community attested';
  return { ...trust, text: isAttested ? `${trust.text} · not independently verified` : trust.text };
}

/** Qualifications, each with who has checked it. */
export const Credentials = ({ biography }: { biography: Biography }) =>
  biography.credentialIndicators.map((indicator) => {
    const { text, isVerified } = trustOf(indicator);
    return (
      <View key={indicator.id} style={styles.credential}>
        <Icon
          name={isVerified ? 'checkmark-circle' : 'information-circle-outline'}
          size={16}
          color={isVerified ? 'accent' : 'mutedText'}
        />
        <View style={styles.words}>
          <Text selectable variant="note">
            {indicator.statement}
          </Text>
          <Text variant="caption" color={isVerified ? 'accent' : 'mutedText'}>
            {text}
          </Text>
        </View>
      </View>
    );
  });

const styles = StyleSheet.create({
  credential: { flexDirection: 'row', gap: spacing.small },
  words: { flex: 1 },
});
