/*
 * Edits the selected text element: its words, typeface, formatting, direction, curve and outline.
 * Most presses become a small patch for changeProperties or a step for stepProperty, and the new
 * look comes back as a changed element from the studio state. Typed words are the exception: they
 * wait in a shared store until "Apply text" sends them. The object list stays below in every case,
 * so that a text can be picked from here.
 */
import { StyleSheet, View } from 'react-native';

import type { BcgTextElement } from '@/contract/cards/document';
import type { ElementPatch } from '@/contract/cards/editor';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import {
  changeProperties,
  curveText,
  type SteppedField,
  stepProperty,
  valueOf,
} from '../../../studio/inspector';
import { primaryElement } from '../../../studio/studio';
import { withText } from '../../../studio/typedWords';
import { BcgColorPanel } from '../../colours/BcgColorPanel';
import { useIsBusy, useStudio, useStudioState, useTypedWords } from '../../studioContext';
import { BcgFontBrowser } from '../BcgFontBrowser';
import { Disclosure, Group, Stepper, Tool, ToolGrid } from '../controls';
import { ObjectList } from './ObjectList';

export function TypographyTools() {
  // Without a primary element, or with one that is not text, a hint takes the inspector's place.
  // The inspector is keyed by element id, so choosing another text mounts it anew and local state,
  // such as that of its disclosures, does not carry over.
  const element = useStudioState(primaryElement);
  return (
    <>
      {element?.kind === 'text' ? (
        <TextInspector key={element.id} element={element} />
      ) : (
        <Text variant="note" color="mutedText">
          Tap an object to select it. Enable Multi for grouping or alignment.
        </Text>
      )}
      <ObjectList />
    </>
  );
}

/**
 * Stateless view of one text: what is shown as active or as a number is derived from the element,
 * not remembered after a press. The font browser is keyed by the element's text, so it starts
 * afresh whenever applied words change its preview name.
 */
function TextInspector({ element }: { element: BcgTextElement }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  // The patch names no element; changeProperties gets only the studio and the changed fields. The
  // result is dropped, as these controls have nothing to do after a change.
  const set = (patch: ElementPatch) => void changeProperties(studio, patch);
  // The defaults serve display only and are not written to the element: a text without textAlign
  // shows "Left" as active. A missing weight or style matches no toggle, so the first press on
  // Bold sets bold. Italic and oblique share one field: pressing Oblique on an italic text
  // switches directly, and pressing the active one returns to normal.
  const { fontFamily = 'sans-serif', fontWeight, fontStyle, textAlign = 'left' } = element;
  // Builds a stepper for one numeric field. The control reports just a direction and stepProperty
  // works out the change, so step sizes don't belong here. AdvancedLayout receives this function
  // too, which keeps both groups on the same studio and busy flag.
  const stepper = (name: SteppedField, label: string, less: string, more: string) => (
    <Stepper
      label={label}
      less={less}
      more={more}
      disabled={disabled}
      onStep={(direction) => stepProperty(studio, name, direction)}
    />
  );
  const toggle = { disabled };
  return (
    <>
      <TextForm element={element} />
      <Disclosure label="Typeface" icon="text-outline">
        <BcgFontBrowser
          key={element.text}
          value={fontFamily}
          previewName={element.text || 'Your Name'}
          disabled={disabled}
          onChoose={(family) => set({ fontFamily: family })}
        />
      </Disclosure>
      <Group label="E.05 — TEXT FORMATTING">
        <ToolGrid>
          <Tool
            {...toggle}
            icon="text"
            label="Bold"
            active={fontWeight === 'bold'}
            onPress={() => set({ fontWeight: fontWeight === 'bold' ? 'normal' : 'bold' })}
          />
          {(['italic', 'oblique'] as const).map((style) => (
            <Tool
              key={style}
              {...toggle}
              icon="pencil-outline"
              label={style === 'italic' ? 'Italic' : 'Oblique'}
              active={fontStyle === style}
              onPress={() => set({ fontStyle: fontStyle === style ? 'normal' : style })}
            />
          ))}
        </ToolGrid>
        <ToolGrid>
          {(
            [
              ['left', 'Left', 'arrow-back-outline'],
              ['center', 'Centre', 'reorder-three-outline'],
              ['right', 'Right', 'arrow-forward-outline'],
            ] as const
          ).map(([align, label, icon]) => (
            <Tool
              key={align}
              {...toggle}
              icon={icon}
              label={label}
              active={textAlign === align}
              onPress={() => set({ textAlign: align })}
            />
          ))}
        </ToolGrid>
        {stepper('fontSize', `Size ${element.fontSize}`, 'Smaller font', 'Larger font')}
        {stepper(
          'letterSpacing',
          `Tracking ${valueOf(element, 'letterSpacing')}`,
          'Tighter spacing',
          'Wider spacing',
        )}
        {stepper(
          'lineHeight',
          `Line spacing ${valueOf(element, 'lineHeight')}`,
          'Less line spacing',
          'More line spacing',
        )}
      </Group>
      <AdvancedLayout element={element} stepper={stepper} />
    </>
  );
}

/**
 * Holds the words being typed apart from the element, so that the card changes only when they are
 * applied.
 */
function TextForm({ element }: { element: BcgTextElement }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  // Typed words are filed with the side of the card, so withText needs it along with the element.
  const side = useStudioState((state) => state.side);
  const [words, setWords] = useTypedWords();
  // Pending words win over the stored ones. The ?? matters: a field that was emptied on purpose
  // holds an empty string, and with || the old text would jump back in. The button turns from
  // quiet to filled once the two differ, yet can be pressed either way.
  const text = words.texts[element.id]?.text ?? element.text;
  async function apply() {
    // A change that did not go through ends here and leaves the typed words in place for another
    // try.
    if (!(await changeProperties(studio, { text }))) return;
    // The element captured by this render still has its old text, so withText gets a fresh object
    // with the applied one. It thus sees the same string as stored and as typed. The update starts
    // from the latest words, since other entries may have changed during the wait.
    setWords((now) => withText(now, side, { id: element.id, text }, text));
  }
  return (
    <View style={styles.form}>
      <TextField
        multiline
        label="TEXT / OBJECT INSPECTOR"
        accessibilityLabel="Text to insert or apply (multiple lines supported)"
        value={text}
        maxLength={500}
        selectTextOnFocus={text === 'Your text'}
        onChangeText={(typed) => setWords((now) => withText(now, side, element, typed))}
        style={styles.text}
      />
      <Button
        compact
        kind={text === element.text ? 'quiet' : 'filled'}
        label="Apply text"
        disabled={disabled}
        onPress={() => void apply()}
      />
    </View>
  );
}

interface AdvancedLayoutProps {
  element: BcgTextElement;
  /**
   * Made by TextInspector; the label must already contain the current value, as the stepper is
   * given no value of its own.
   */
  stepper: (name: SteppedField, label: string, less: string, more: string) => React.ReactNode;
}

/**
 * Groups the rarer text settings. Horizontal and vertical are plain patches, whereas Curved goes
 * through curveText; the curve stepper appears only while the layout is "arc".
 */
function AdvancedLayout({ element, stepper }: AdvancedLayoutProps) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const set = (patch: ElementPatch) => void changeProperties(studio, patch);
  const { textLayout = 'horizontal', textDirection = 'auto', outlineColor = '#000000' } = element;
  // Decides whether the outline's extras show. At 0 there is only the stepper; above 0 come
  // "Outline off" and the colour panel. Switching off writes just the width, so the patch leaves
  // the outline colour alone. The colour panel calls changeProperties directly to get its promise,
  // which set would discard.
  const outlineWidth = valueOf(element, 'outlineWidth');
  return (
    <Disclosure label="E.06 — ADVANCED TEXT LAYOUT" icon="options-outline">
      <ToolGrid>
        <Tool
          icon="reorder-two-outline"
          label="Horizontal"
          active={textLayout === 'horizontal'}
          disabled={disabled}
          onPress={() => set({ textLayout: 'horizontal' })}
        />
        <Tool
          icon="swap-vertical-outline"
          label="Vertical"
          active={textLayout === 'vertical'}
          disabled={disabled}
          onPress={() => set({ textLayout: 'vertical' })}
        />
        <Tool
          icon="analytics-outline"
          label="Curved"
          active={textLayout === 'arc'}
          disabled={disabled}
          onPress={() => curveText(studio)}
        />
      </ToolGrid>
      {textLayout === 'arc' &&
        stepper(
          'curveAmount',
          `Curve ${valueOf(element, 'curveAmount')}`,
          'Curve less',
          'Curve more',
        )}
      <Group
        label="E.10 — TEXT DIRECTION"
        note="Direction is preserved in SVG/PDF exports; complex-script preview accuracy varies with Android font fallback."
      >
        <ToolGrid>
          {(
            [
              ['auto', 'Auto direction', 'swap-horizontal-outline'],
              ['ltr', 'LTR', 'arrow-forward-outline'],
              ['rtl', 'RTL', 'arrow-back-outline'],
            ] as const
          ).map(([direction, label, icon]) => (
            <Tool
              key={direction}
              icon={icon}
              label={label}
              active={textDirection === direction}
              disabled={disabled}
              onPress={() => set({ textDirection: direction })}
            />
          ))}
        </ToolGrid>
      </Group>
      <Group label="E.06 — OUTLINED TEXT">
        {stepper('outlineWidth', `Outline ${outlineWidth}`, 'Outline thinner', 'Outline thicker')}
        {outlineWidth > 0 && (
          <>
            <Button
              compact
              kind="quiet"
              label="Outline off"
              disabled={disabled}
              onPress={() => set({ outlineWidth: 0 })}
            />
            <BcgColorPanel
              label="Text outline colour"
              current={outlineColor}
              disabled={disabled}
              onApply={(colour) => changeProperties(studio, { outlineColor: colour })}
            />
          </>
        )}
      </Group>
    </Disclosure>
  );
}

const styles = StyleSheet.create({
  form: { gap: spacing.small },
  text: { minHeight: 64 },
});
