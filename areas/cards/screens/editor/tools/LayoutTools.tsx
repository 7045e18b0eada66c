/*
 * Draws the controls for arranging objects on the card, along with a form for the card's own
 * title, size and orientation. Object actions work from the shared selection in the studio store,
 * and go out as operations on the current side. The card form uses editor operations instead and
 * holds typed text locally until it is applied. Because that text is a copy, it has to be brought
 * back in line whenever the document changes underneath it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { addToSide, runEditorOperation, runSideOperation } from '../../../studio/editing';
import { resize, rotate } from '../../../studio/inspector';
import { currentDocument, currentFace, primaryElement } from '../../../studio/studio';
import {
  useIsBusy,
  useIsEditable,
  useStudio,
  useStudioState,
  useTypedWords,
} from '../../studioContext';
import { Disclosure, Group, Tool, ToolGrid } from '../controls';
import { ImageTools } from './ImageTools';
import { ObjectList } from './ObjectList';

/** Card units that one press on an arrow moves. */
const nudge = 20;

/**
 * Copying, duplicating and removing need an editable card and a selection; pasting needs an
 * editable card and a filled clipboard but no selection. Placement controls show for a primary
 * element, and the picture controls just when that element is an image.
 */
export function LayoutTools() {
  const studio = useStudio();
  const selection = useStudioState((state) => state.selection);
  const element = useStudioState(primaryElement);
  const editable = useIsEditable();
  // Lives in the editing session, so it reads as undefined when there is no session and Paste
  // stays disabled.
  const clipboard = useStudioState((state) => state.session?.clipboard);
  const canAct = editable && selection.length > 0;
  const several = { elementIds: selection };

  // The operation takes a single id, the first one selected. The selection is emptied after it
  // succeeds, so that it doesn't keep pointing at a removed element; on failure it stays as it
  // was.
  async function remove() {
    const [elementId] = selection;
    if (elementId && (await runSideOperation(studio, 'remove', { elementId }))) {
      studio.store.setState({ selection: [] });
    }
  }

  return (
    <>
      {!element && (
        <Text variant="note" color="mutedText">
          Touch an object on the card and drag to move it.
        </Text>
      )}
      <ToolGrid>
        <Tool
          icon="copy-outline"
          label="Duplicate"
          disabled={!canAct}
          onPress={() => void addToSide(studio, 'duplicate', several)}
        />
        <Tool
          icon="clipboard-outline"
          label="Copy"
          disabled={!canAct}
          onPress={() => void runSideOperation(studio, 'copy', several)}
        />
        <Tool
          icon="clipboard"
          label="Paste"
          disabled={!editable || !clipboard}
          onPress={() => void addToSide(studio, 'paste', { clipboard })}
        />
        <Tool
          icon="trash-outline"
          label="Remove"
          disabled={!canAct}
          onPress={() => void remove()}
        />
      </ToolGrid>
      {element && <Placing />}
      {element?.kind === 'image' && <ImageTools element={element} />}
      <ObjectList />
      <CardSettings />
    </>
  );
}

/**
 * The arrows and grouping act on the whole selection, while locking, hiding and ungrouping use the
 * primary element's own id or group.
 */
function Placing() {
  const studio = useStudio();
  const selection = useStudioState((state) => state.selection);
  const element = useStudioState(primaryElement);
  const face = useStudioState(currentFace);
  const disabled = useIsBusy();
  // Narrows the type for the code below and covers a render in which the primary element has just
  // gone.
  if (!element) return null;
  // An element that stores neither flag counts as unlocked and visible, so its buttons offer Lock
  // and Hide.
  const { id: elementId, locked = false, visible = true, groupId } = element;
  // Uses the same operation name for each arrow, with y growing downwards: "Move down" sends dx 0
  // and dy 20, "Move left" dx -20 and dy 0.
  const move = (dx: number, dy: number) =>
    void runSideOperation(studio, 'drag', { elementIds: selection, dx, dy });
  // Falls back to "Base" when the element's layer id matches none of the face's layers.
  const layer = face?.layers.find(({ id }) => id === element.layerId)?.name ?? 'Base';
  return (
    <Group label={`Selected: ${element.kind} · ${elementId.slice(0, 8)}`} note={`Layer: ${layer}`}>
      <ToolGrid>
        {(
          [
            ['arrow-back', 'Move left', -nudge, 0],
            ['arrow-forward', 'Move right', nudge, 0],
            ['arrow-up', 'Move up', 0, -nudge],
            ['arrow-down', 'Move down', 0, nudge],
          ] as const
        ).map(([icon, label, dx, dy]) => (
          <Tool
            key={label}
            icon={icon}
            label={label}
            disabled={disabled}
            onPress={() => move(dx, dy)}
          />
        ))}
        <Tool
          icon="arrow-undo"
          label="Rotate −15°"
          disabled={disabled}
          onPress={() => rotate(studio, -15)}
        />
        <Tool
          icon="arrow-redo"
          label="Rotate +15°"
          disabled={disabled}
          onPress={() => rotate(studio, 15)}
        />
        <Tool
          icon="contract-outline"
          label="Smaller"
          disabled={disabled}
          onPress={() => resize(studio, 0.9)}
        />
        <Tool
          icon="expand-outline"
          label="Larger"
          disabled={disabled}
          onPress={() => resize(studio, 1.1)}
        />
        <Tool
          icon={locked ? 'lock-open-outline' : 'lock-closed-outline'}
          label={locked ? 'Unlock' : 'Lock'}
          disabled={disabled}
          onPress={() =>
            void runSideOperation(studio, 'set-locked', { elementId, locked: !locked })
          }
        />
        <Tool
          icon={visible ? 'eye-off-outline' : 'eye-outline'}
          label={visible ? 'Hide' : 'Show'}
          disabled={disabled}
          onPress={() =>
            void runSideOperation(studio, 'set-visible', { elementId, visible: !visible })
          }
        />
        {selection.length > 1 && (
          <Tool
            icon="link-outline"
            label="Group selected"
            disabled={disabled}
            onPress={() =>
              void runSideOperation(studio, 'group-elements', {
                elementIds: selection,
                name: 'Object group',
              })
            }
          />
        )}
        {groupId && (
          <Tool
            icon="unlink-outline"
            label="Ungroup"
            disabled={disabled}
            onPress={() => void runSideOperation(studio, 'ungroup-elements', { groupId })}
          />
        )}
      </ToolGrid>
    </Group>
  );
}

/** What concerns the whole card. */
function CardSettings() {
  // Used as a key, so a change in its value remounts the form and makes the width and height
  // fields read the document afresh.
  const arrivals = useStudioState((state) => state.arrivals);
  return (
    <Disclosure label="CARD DESIGN DOCUMENT" icon="card-outline">
      <CardForm key={arrivals} />
    </Disclosure>
  );
}

/**
 * The title and the sizes are kept differently: the title is a draft laid over the document's
 * value, the sizes are independent strings seeded from it.
 */
function CardForm() {
  const studio = useStudio();
  const document = useStudioState(currentDocument);
  const disabled = useIsBusy();
  const [words, setWords] = useTypedWords();
  // A null or missing draft shows the document's title. An empty string is kept, so the field can
  // be cleared without the old title springing back; the apply button is disabled for blank text.
  const title = words.title ?? document?.title ?? '';
  // Typing the stored title back in drops the draft, so the field follows the document again.
  const setTitle = (typed: string) =>
    setWords((now) => ({ ...now, title: typed === document?.title ? null : typed }));
  // The initial value is used on mount alone, so later document changes don't reach these fields
  // by themselves. They hold text to allow half-typed numbers, converted when "Resize card" is
  // pressed.
  const [width, setWidth] = useState(String(document?.dimensions.width ?? ''));
  const [height, setHeight] = useState(String(document?.dimensions.height ?? ''));
  // The orientation the button will switch to, not the present one; its label and icon follow it.
  const other = document?.orientation === 'landscape' ? 'portrait' : 'landscape';

  // The draft is dropped after success, letting the stored title show through. On failure the
  // typed words remain.
  async function applyTitle() {
    if (!(await runEditorOperation(studio, { action: 'set-title', title }))) return;
    setWords((now) => ({ ...now, title: null }));
  }

  // Turning changes the document's dimensions without remounting this form by itself, so both size
  // fields are refilled by hand.
  async function turn() {
    const isTurned = await runEditorOperation(studio, {
      action: 'set-orientation',
      orientation: other,
    });
    // Read from the store after the wait, because the document captured by this render still has
    // the dimensions from before the turn.
    const turned = isTurned && currentDocument(studio.store.getState())?.dimensions;
    if (!turned) return;
    setWidth(String(turned.width));
    setHeight(String(turned.height));
  }

  return (
    <>
      <TextField
        label="Business card title"
        placeholder="Business card title"
        value={title}
        maxLength={100}
        onChangeText={setTitle}
      />
      <Button
        compact
        kind="quiet"
        label="Apply card title"
        disabled={disabled || !title.trim()}
        onPress={() => void applyTitle()}
      />
      <View style={styles.row}>
        <View style={styles.fill}>
          <TextField
            label="Width"
            value={width}
            keyboardType="number-pad"
            onChangeText={setWidth}
          />
        </View>
        <View style={styles.fill}>
          <TextField
            label="Height"
            value={height}
            keyboardType="number-pad"
            onChangeText={setHeight}
          />
        </View>
      </View>
      <View style={styles.row}>
        <Button
          compact
          kind="quiet"
          label="Resize card"
          disabled={disabled}
          style={styles.fill}
          onPress={() =>
            void runEditorOperation(studio, {
              action: 'set-dimensions',
              width: Number(width),
              height: Number(height),
            })
          }
        />
        <Button
          compact
          kind="quiet"
          icon={other === 'portrait' ? 'phone-portrait-outline' : 'phone-landscape-outline'}
          label={other === 'portrait' ? 'Portrait' : 'Landscape'}
          disabled={disabled}
          style={styles.fill}
          onPress={() => void turn()}
        />
      </View>
    </>
  );
}

/**
 * Equal flex gives paired fields and buttons half of the row each, less the gap.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: spacing.small },
  fill: { flex: 1 },
});
