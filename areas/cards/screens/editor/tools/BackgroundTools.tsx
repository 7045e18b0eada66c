/*
 * Draws the controls for what lies behind a card face's elements: its fill, its decorative pattern
 * and its layers. The current face is read from the studio store at the top and passed down as
 * props, while each section fetches the studio and the busy flag itself. A press sends a named
 * side operation, and the new look returns through the store as a changed face. Controls that send
 * an operation are disabled while the studio is busy.
 */
import type { BcgCardFace, BcgLayer, BcgPatternDesign } from '@/contract/cards/document';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { runSideOperation } from '../../../studio/editing';
import { currentFace } from '../../../studio/studio';
import { BcgColorPanel } from '../../colours/BcgColorPanel';
import { BcgGradientPanel } from '../../colours/BcgGradientPanel';
import { useIsBusy, useStudio, useStudioState } from '../../studioContext';
import { Disclosure, Group, Stepper, Tool, ToolGrid } from '../controls';

/**
 * Shown when a face has no accent colour or its pattern no colour. For the pattern it is more than
 * display: the first pattern press writes it into the design.
 */
const gold = '#EDBD69';

/**
 * Renders nothing until there is a current face. Keying the fill section by side makes React
 * remount it when the side changes, so state held inside its panels can't carry over to the other
 * side.
 */
export function BackgroundTools() {
  const face = useStudioState(currentFace);
  const side = useStudioState((state) => state.side);
  if (!face) return null;
  return (
    <>
      <Fill key={side} face={face} />
      <Pattern design={face.patternDesign} />
      <Layers layers={face.layers} />
    </>
  );
}

/**
 * Matched by exact equality, so a stored 0.3 gives a heading of 30% with no button active.
 */
const opacities = [
  [0, 'Transparent'],
  [0.5, '50%'],
  [1, 'Opaque'],
] as const;

/**
 * Missing values are shown as defaults without being saved: no stored opacity reads as 1, giving
 * 100% and an active Opaque button. Clearing the gradient sends the plain background colour again
 * rather than an operation of its own.
 */
function Fill({ face }: { face: BcgCardFace }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const { background, backgroundOpacity = 1, accentColor = gold, backgroundDesign } = face;
  return (
    <>
      <BcgColorPanel
        label="Card background"
        current={background}
        disabled={disabled}
        onApply={(color) => runSideOperation(studio, 'set-background', { color })}
      />
      <BcgGradientPanel
        value={backgroundDesign}
        disabled={disabled}
        onApply={(design) => void runSideOperation(studio, 'set-background-design', { design })}
        onClear={() => void runSideOperation(studio, 'set-background', { color: background })}
      />
      <BcgColorPanel
        label="Card accent colour"
        current={accentColor}
        disabled={disabled}
        onApply={(color) => runSideOperation(studio, 'set-accent-color', { color })}
      />
      <Group label={`Background transparency: ${Math.round(backgroundOpacity * 100)}%`}>
        <ToolGrid>
          {opacities.map(([opacity, label]) => (
            <Tool
              key={label}
              icon="contrast-outline"
              label={label}
              active={backgroundOpacity === opacity}
              disabled={disabled}
              onPress={() => void runSideOperation(studio, 'set-background-opacity', { opacity })}
            />
          ))}
        </ToolGrid>
      </Group>
    </>
  );
}

/**
 * The keys are also the list of patterns on offer, in this order, and their button labels, so an
 * entry here is what gives a type its button.
 */
const patternIcons = {
  dots: 'apps-outline',
  stripes: 'reorder-four-outline',
  grid: 'grid-outline',
  waves: 'water-outline',
} as const;

function Pattern({ design }: { design: BcgPatternDesign | undefined }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const { color = gold, size = 40, opacity = 0.35 } = design ?? {};
  // Sends a whole design each time, with the changed part spread last so that it wins. With no
  // design yet, pressing waves sends gold, size 40 and opacity 0.35 along with the type. Sizes are
  // clamped to 8 to 250: a step of 1 from 248 gives 256, cut to 250, and a step of -1 from 12
  // gives 4, raised to 8.
  const set = (part: Partial<BcgPatternDesign>) =>
    runSideOperation(studio, 'set-pattern-design', {
      design: { type: design?.type ?? 'dots', color, size, opacity, ...part },
    });
  return (
    <Group label="DECORATIVE BACKGROUND PATTERNS">
      <ToolGrid>
        {(Object.keys(patternIcons) as BcgPatternDesign['type'][]).map((type) => (
          <Tool
            key={type}
            icon={patternIcons[type]}
            label={type}
            active={design?.type === type}
            disabled={disabled}
            onPress={() => void set({ type })}
          />
        ))}
      </ToolGrid>
      {design && (
        <>
          <BcgColorPanel
            allowOpacity
            label="Pattern colour"
            current={color}
            opacity={opacity}
            disabled={disabled}
            onApply={(chosen, share) => set({ color: chosen, opacity: share })}
          />
          <Stepper
            label={`Pattern ${Math.round(size)}`}
            less="Smaller pattern"
            more="Larger pattern"
            disabled={disabled}
            onStep={(direction) =>
              void set({ size: Math.min(250, Math.max(8, size + 8 * direction)) })
            }
          />
          <Button
            compact
            kind="quiet"
            label="Clear pattern"
            disabled={disabled}
            onPress={() => void runSideOperation(studio, 'clear-pattern-design', {})}
          />
        </>
      )}
    </Group>
  );
}

function Layers({ layers }: { layers: BcgLayer[] }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  return (
    <Disclosure label="FRONT / BACK LAYERS" icon="layers-outline">
      <Card padded={false}>
        {layers.map((layer, place) => (
          <LayerRow key={layer.id} layer={layer} place={place} count={layers.length} />
        ))}
      </Card>
      <Button
        compact
        kind="quiet"
        icon="add"
        label="Add layer"
        disabled={disabled}
        onPress={() => void runSideOperation(studio, 'create-layer', { name: 'New layer' })}
      />
    </Disclosure>
  );
}

interface LayerRowProps {
  layer: BcgLayer;
  /**
   * Zero-based index in the face's layer array, the same numbering a reorder uses.
   */
  place: number;
  count: number;
}

/**
 * Delete is offered while there is more than one layer, so the last one can't be removed from
 * here. "Move here" needs exactly one selected element, because its operation takes a single id.
 */
function LayerRow({ layer, place, count }: LayerRowProps) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const selection = useStudioState((state) => state.selection);
  const { id: layerId, name, visible, locked } = layer;
  const [elementId] = selection;
  // Of three layers, the middle one (place 1) can go to 0 or 2. The first row has no up arrow and
  // the last no down arrow, which keeps the index within 0 and count - 1.
  const move = (toIndex: number) =>
    void runSideOperation(studio, 'reorder-layer', { layerId, toIndex });
  const button = { size: 20, disabled };
  return (
    <ListRow inset separator={place > 0} title={name}>
      <ToolGrid>
        <IconButton
          {...button}
          icon={visible ? 'eye-outline' : 'eye-off-outline'}
          label={visible ? 'Hide' : 'Show'}
          onPress={() =>
            void runSideOperation(studio, 'set-layer-visible', { layerId, visible: !visible })
          }
        />
        <IconButton
          {...button}
          icon={locked ? 'lock-closed' : 'lock-open-outline'}
          label={locked ? 'Unlock' : 'Lock'}
          onPress={() =>
            void runSideOperation(studio, 'set-layer-locked', { layerId, locked: !locked })
          }
        />
        {place > 0 && (
          <IconButton {...button} icon="arrow-up" label="Up" onPress={() => move(place - 1)} />
        )}
        {place < count - 1 && (
          <IconButton {...button} icon="arrow-down" label="Down" onPress={() => move(place + 1)} />
        )}
        {elementId && selection.length === 1 && (
          <IconButton
            {...button}
            icon="enter-outline"
            label="Move here"
            onPress={() => void runSideOperation(studio, 'move-to-layer', { elementId, layerId })}
          />
        )}
        {count > 1 && (
          <IconButton
            {...button}
            icon="trash-outline"
            label="Delete"
            onPress={() => void runSideOperation(studio, 'delete-layer', { layerId })}
          />
        )}
      </ToolGrid>
    </ListRow>
  );
}
