/*
 * Lists the elements of the current card face as chips, so that one can be selected without
 * touching it on the canvas. A press goes through chooseElement into the studio, and the selection
 * read back from the state marks the chips.
 */
import { StyleSheet, View } from 'react-native';

import type { BcgCardElement } from '@/contract/cards/document';
import { Chip } from '@/ui/Chip';
import { spacing } from '@/ui/theme';
import { currentFace } from '../../../studio/studio';
import { chooseElement } from '../../../studio/touch';
import { useIsBusy, useStudio, useStudioState } from '../../studioContext';
import { Group } from '../controls';

/** Everything on the side, also what others cover or what is hidden. */
export function ObjectList() {
  const studio = useStudio();
  const face = useStudioState(currentFace);
  const selection = useStudioState((state) => state.selection);
  const disabled = useIsBusy();
  // No face and a face without elements both remove the whole group, heading included. The hooks
  // stand above this return because their order must be the same in each render.
  if (!face?.elements.length) return null;
  return (
    <Group
      label="SELECT AN OBJECT"
      note="Select text or artwork here when objects overlap on the card."
    >
      <View style={styles.chips}>
        {face.elements.map((element, place) => (
          <Chip
            key={element.id}
            label={nameOf(element, place)}
            selected={selection.includes(element.id)}
            disabled={disabled}
            onPress={() => chooseElement(studio, element.id)}
          />
        ))}
      </View>
    </Group>
  );
}

function nameOf(element: BcgCardElement, place: number): string {
  // Text is cut to 22 characters, and an empty text reads "Text". Other kinds get their place
  // among all elements, counted from one: index 2 gives the kind followed by 3, even if it is the
  // sole one of its kind.
  const name =
    element.kind === 'text' ? element.text.slice(0, 22) || 'Text' : `${element.kind} ${place + 1}`;
  // Only an explicit false marks an element as hidden; a missing flag counts as visible.
  return element.visible === false ? `${name} · hidden` : name;
}

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
});
