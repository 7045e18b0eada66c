import { StyleSheet, View } from 'react-native';

import { cardSides } from '@/contract/cards/document';
import { SectionLabel } from '@/ui/SectionLabel';
import { spacing } from '@/ui/theme';
import { CompanyPreview } from './CompanyPreview';
import { Hint } from './parts';
import type { StepProps } from './steps.types';

export function ReviewStep({ details, logo, document }: StepProps) {
  return (
    <>
      <Hint>
        Review both sides. Your company information will become real editable card objects; an
        uploaded logo is saved into the card.
      </Hint>
      {cardSides.map((side) => (
        <View key={side} style={styles.side}>
          <SectionLabel>{side === 'front' ? 'Front' : 'Back'}</SectionLabel>
          <CompanyPreview details={details} logo={logo} document={document} side={side} />
        </View>
      ))}
    </>
  );
}

const styles = StyleSheet.create({ side: { gap: spacing.small } });
