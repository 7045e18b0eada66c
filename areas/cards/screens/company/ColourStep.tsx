import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { ChipChoices } from '@/ui/forms/Choices';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { isColour } from '../../colours/palettes';
import { resizeColours } from '../../company/wizard';
import { ColourGrid } from '../colours/ColourGrid';
import { CompanyPreview } from './CompanyPreview';
import { Hint } from './parts';
import type { StepProps } from './steps.types';

const counts = [1, 2, 3, 4, 5].map((count) => ({ value: count, label: String(count) }));

const arrangements = [
  { value: 'solid', label: 'Single / solid' },
  { value: 'gradient', label: 'Gradient' },
  { value: 'mixed', label: 'Mixed colours' },
  { value: 'sectional', label: 'Sectional colours' },
] as const;

export function ColourStep({ details, onChange, logo, document }: StepProps) {
  const { colours } = details;
  const [opened, setOpened] = useState<number | null>(null);
  const setColour = (place: number, colour: string) =>
    onChange({ colours: colours.map((other, index) => (index === place ? colour : other)) });
  return (
    <>
      <Hint>Choose how many colours the card uses and how they are arranged.</Hint>
      <CompanyPreview details={details} logo={logo} document={document} side="front" />
      <ChipChoices
        caption="Colour arrangement"
        choices={arrangements}
        chosen={details.colourArrangement}
        onChoose={(colourArrangement) => onChange({ colourArrangement })}
      />
      <ChipChoices
        caption="Number of colours"
        choices={counts}
        chosen={colours.length}
        onChoose={(count) => onChange({ colours: resizeColours(colours, count) })}
      />
      {colours.map((colour, place) => (
        <View key={place} style={styles.colour}>
          <TextField
            label={`Card colour ${place + 1}`}
            value={colour}
            autoCapitalize="characters"
            autoCorrect={false}
            onChangeText={(text) => setColour(place, text)}
            left={
              <Swatch
                colour={colour}
                label={`Choose colour ${place + 1} by eye`}
                onPress={() => setOpened(opened === place ? null : place)}
              />
            }
          />
          {opened === place && <ColourGrid onChoose={(chosen) => setColour(place, chosen)} />}
        </View>
      ))}
    </>
  );
}

interface SwatchProps {
  colour: string;
  label: string;
  onPress: () => void;
}

function Swatch({ colour, label, onPress }: SwatchProps) {
  const colors = useColors();
  return (
    <Touchable
      feedback="fade"
      accessibilityLabel={label}
      hitSlop={{ left: 14, top: 6, bottom: 6 }}
      onPress={onPress}
      style={[
        styles.swatch,
        {
          backgroundColor: isColour(colour) ? colour : colors.raised,
          borderColor: colors.outline,
        },
      ]}
    >
      {null}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  colour: { gap: spacing.small },
  swatch: {
    width: sizes.touch - 8,
    height: sizes.touch - 8,
    borderWidth: 1,
    borderRadius: radii.small,
  },
});
