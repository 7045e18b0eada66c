/*
 * Draws the palette that adds things to the current card side: text, artwork, handwriting, shapes
 * and contact icons, followed by tools that arrange the selection. Most presets are plain tables
 * whose rows become buttons, and a press passes the row's data to an add operation. Handwriting is
 * different: it swaps the whole palette for a drawing pad, which returns here once the ink is
 * added or cancelled. Adding and arranging are disabled while the card is not editable.
 */
import { useState } from 'react';

import type { CardIcon, CardShape } from '@/contract/cards/document';
import type { AlignedEdge, SideOperations } from '@/contract/cards/editor';
import { findElementPlacement } from '@/contract/cards/geometry';
import type { AssetKind } from '@/contract/cards/records';
import { pickImage } from '@/platform/media/imageLibrary';
import type { IconName } from '@/ui/Icon';
import { addText } from '../../../studio/addText';
import { addArtwork } from '../../../studio/artwork';
import { addToSide, runSideOperation } from '../../../studio/editing';
import { currentDocument, currentFace, errorText, type Studio, tell } from '../../../studio/studio';
import { useIsEditable, useStudio, useStudioState } from '../../studioContext';
import { BcgInkStudio } from '../BcgInkStudio';
import { Group, Tool, ToolGrid } from '../controls';

/**
 * Fill for the rectangle and some presets, and the icon colour when the face has no accent colour.
 */
const gold = '#EDBD69';
const teal = '#61D6D0';

interface NewShape {
  label: string;
  icon: IconName;
  /**
   * The complete payload of the add-shape operation, sent unchanged when the button is pressed.
   */
  fields: SideOperations['add-shape'];
}

/**
 * Turns one table row into a button with its payload. The four numbers are x, y, width and height.
 * The stroke width is spread in conditionally, so Circle's payload has no strokeWidth key at all,
 * while Line's carries 6.
 */
const shape = (
  label: string,
  icon: IconName,
  name: CardShape,
  [x, y, width, height]: [number, number, number, number],
  fill: string,
  strokeWidth?: number,
): NewShape => ({
  label,
  icon,
  fields: { shape: name, x, y, width, height, fill, ...(strokeWidth && { strokeWidth }) },
});

/**
 * Positions are fixed, so pressing a button twice sends the same coordinates twice. Labels double
 * as React keys and must stay unique.
 */
const shapes: NewShape[] = [
  shape('Circle', 'ellipse-outline', 'ellipse', [75, 100, 140, 140], teal),
  shape('Line', 'remove-outline', 'line', [80, 80, 250, 80], gold, 6),
  shape('Polygon', 'shapes-outline', 'polygon', [70, 90, 160, 160], '#7E5BEF'),
  shape('Star accent', 'star-outline', 'star', [80, 90, 150, 150], gold),
  shape('Diamond accent', 'diamond-outline', 'diamond', [80, 90, 150, 150], teal),
  shape('Curve', 'analytics-outline', 'curve', [80, 110, 250, 80], teal, 6),
];

/**
 * Each row holds the shape name sent to the card, the button label and the button's own icon, in
 * that order.
 */
const icons: [CardIcon, string, IconName][] = [
  ['icon-phone', 'phone icon', 'call-outline'],
  ['icon-mail', 'mail icon', 'mail-outline'],
  ['icon-globe', 'globe icon', 'globe-outline'],
  ['icon-location', 'location icon', 'location-outline'],
];

const artwork: [AssetKind, string, IconName][] = [
  ['logo', 'Logo', 'business-outline'],
  ['background', 'Background image', 'image-outline'],
  ['graphic', 'Graphic artwork', 'images-outline'],
];

/**
 * Asks for a placement on the current side instead of using fixed coordinates as the presets do.
 * Width and height come after the spread placement, so the rectangle is 220 by 90 whatever the
 * placement holds. Without a document it does nothing.
 */
async function addRectangle(studio: Studio): Promise<void> {
  // Read at press time, so the placement is worked out from the document and side as they are now,
  // not as last rendered.
  const state = studio.store.getState();
  const document = currentDocument(state);
  if (!document) return;
  const place = findElementPlacement(document, state.side, 'shape');
  await addToSide(studio, 'add-shape', {
    shape: 'rect',
    ...place,
    width: 220,
    height: 90,
    fill: gold,
  });
}

/**
 * An empty result from the picker ends quietly with nothing added. Both steps are awaited inside
 * the try, so a rejection from picking or from adding becomes a message to the user instead of an
 * unhandled promise.
 */
export async function pickArtwork(studio: Studio, kind: AssetKind): Promise<void> {
  try {
    const image = await pickImage(0.9);
    if (image) await addArtwork(studio, kind, image);
  } catch (error) {
    tell(studio, errorText(error));
  }
}

export function ElementTools() {
  const studio = useStudio();
  const editable = useIsEditable();
  const selection = useStudioState((state) => state.selection);
  // New contact icons match the face's accent colour, falling back to gold when there is no face
  // or no accent.
  const accent = useStudioState((state) => currentFace(state)?.accentColor ?? gold);
  const [isDrawing, setDrawing] = useState(false);
  const tool = { disabled: !editable };
  // Placed after the hooks so that they still run while the pad is open.
  if (isDrawing) return <Ink onClose={() => setDrawing(false)} />;
  return (
    <>
      <ToolGrid>
        <Tool {...tool} icon="text" label="Add text" onPress={() => void addText(studio)} />
        {artwork.map(([kind, label, icon]) => (
          <Tool
            key={kind}
            {...tool}
            icon={icon}
            label={label}
            onPress={() => void pickArtwork(studio, kind)}
          />
        ))}
        <Tool
          {...tool}
          icon="brush-outline"
          label="Handwriting / Signature"
          onPress={() => setDrawing(true)}
        />
        <Tool
          {...tool}
          icon="square-outline"
          label="Rectangle"
          onPress={() => void addRectangle(studio)}
        />
        {shapes.map(({ label, icon, fields }) => (
          <Tool
            key={label}
            {...tool}
            icon={icon}
            label={label}
            onPress={() => void addToSide(studio, 'add-shape', fields)}
          />
        ))}
        {icons.map(([name, label, icon]) => (
          <Tool
            key={name}
            {...tool}
            icon={icon}
            label={label}
            onPress={() => {
              const place = { x: 80, y: 90, width: 75, height: 75 };
              // Fill and icon colour start out equal but are separate fields, so either can be
              // changed later without the other.
              const look = { shape: name, fill: accent, iconColor: accent };
              void addToSide(studio, 'add-shape', { ...look, ...place });
            }}
          />
        ))}
      </ToolGrid>
      <Arranging selection={selection} disabled={!editable} />
    </>
  );
}

/**
 * Shows the drawing pad and turns its strokes into one ink element on the current side.
 */
function Ink({ onClose }: { onClose: () => void }) {
  const studio = useStudio();
  const cardWidth = useStudioState((state) => currentDocument(state)?.dimensions.width ?? 0);
  const editable = useIsEditable();
  return (
    <BcgInkStudio
      disabled={!editable}
      onCancel={onClose}
      onApply={async (strokes, inkColor, strokeWidth, decorativeSignature) => {
        // The box is 420 wide unless the card is too narrow. A card 500 wide gives 380, which from
        // x 75 ends at 455 and leaves 45 free on the right; from 540 upwards the full 420 applies.
        const place = { x: 75, y: 135, width: Math.min(420, cardWidth - 120), height: 170 };
        const ink = { strokes, inkColor, strokeWidth, decorativeSignature };
        // The pad closes just on success, so a failed add leaves it open for another try.
        if (await addToSide(studio, 'add-ink', { ...place, ...ink })) onClose();
      }}
    />
  );
}

const edges: [AlignedEdge, IconName][] = [
  ['left', 'arrow-back-outline'],
  ['right', 'arrow-forward-outline'],
  ['center', 'swap-horizontal-outline'],
  ['top', 'arrow-up-outline'],
  ['middle', 'swap-vertical-outline'],
  ['bottom', 'arrow-down-outline'],
];

interface ArrangingProps {
  selection: string[];
  disabled: boolean;
}

/**
 * Tools appear or unlock with the number of selected ids: snapping to the grid needs one, aligning
 * two and distributing three. The "Align" button is a shortcut for the centre edge and stays
 * visible but disabled below two, whereas the edge and distribute buttons are not rendered until
 * they apply.
 */
function Arranging({ selection: elementIds, disabled }: ArrangingProps) {
  const studio = useStudio();
  const align = (edge: AlignedEdge) => void runSideOperation(studio, 'align', { elementIds, edge });
  const distribute = (axis: 'horizontal' | 'vertical') =>
    void runSideOperation(studio, 'distribute', { elementIds, axis });
  return (
    <Group label="Arrange" note="Switch Multi on to select several objects.">
      <ToolGrid>
        <Tool
          icon="reorder-two-outline"
          label="Align"
          disabled={disabled || elementIds.length < 2}
          onPress={() => align('center')}
        />
        <Tool
          icon="grid-outline"
          label="Grid"
          disabled={disabled || !elementIds.length}
          onPress={() => void runSideOperation(studio, 'snap', { elementIds, gridSize: 25 })}
        />
        {elementIds.length > 1 &&
          edges.map(([edge, icon]) => (
            <Tool
              key={edge}
              icon={icon}
              label={edge}
              disabled={disabled}
              onPress={() => align(edge)}
            />
          ))}
        {elementIds.length > 2 && (
          <>
            <Tool
              icon="ellipsis-horizontal"
              label="Distribute H"
              disabled={disabled}
              onPress={() => distribute('horizontal')}
            />
            <Tool
              icon="ellipsis-vertical"
              label="Distribute V"
              disabled={disabled}
              onPress={() => distribute('vertical')}
            />
          </>
        )}
      </ToolGrid>
    </Group>
  );
}
