/*
 * Draws the colour, border, finish, shadow and blur controls for the primary selected element,
 * plus suggestions taken from an uploaded logo. The element's kind decides which field its main
 * colour lives in and which extra controls appear. Changes leave as property patches through the
 * studio inspector, which is given the studio rather than an element id, and the updated element
 * comes back from the store. The suggested card background is the exception, going out as a side
 * operation.
 */
import type { BcgCardElement, BcgShadow, BcgShapeElement } from '@/contract/cards/document';
import type { ElementPatch } from '@/contract/cards/editor';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Text } from '@/ui/Text';
import { runSideOperation } from '../../../studio/editing';
import {
  changeProperties,
  inColour,
  roundCorners,
  shapeColour,
  stepProperty,
  valueOf,
} from '../../../studio/inspector';
import { primaryElement } from '../../../studio/studio';
import { BcgColorPanel, Swatches } from '../../colours/BcgColorPanel';
import { useIsBusy, useStudio, useStudioState } from '../../studioContext';
import { Group, Stepper, Tool, ToolGrid } from '../controls';
import { ObjectList } from './ObjectList';

/**
 * Displayed for a text or shape with no stored colour, and for a shape with no stored border
 * colour. Showing it does not save it.
 */
const white = '#FFFFFF';

/**
 * The key remounts the colour controls when another element becomes primary, so state inside the
 * panels can't leak from one object to the next. Logo suggestions and the object list don't depend
 * on a selection being present.
 */
export function ColourTools() {
  const element = useStudioState(primaryElement);
  return (
    <>
      {element ? (
        <ElementColours key={element.id} element={element} />
      ) : (
        <Text variant="note" color="mutedText">
          Tap an object to select it. Enable Multi for grouping or alignment.
        </Text>
      )}
      <LogoColours element={element} />
      <ObjectList />
    </>
  );
}

/** The field that holds an element's own colour; a picture has none. */
const colourField = {
  text: 'color',
  shape: 'fill',
  ink: 'inkColor',
  image: null,
} as const;

/**
 * A picture gets a label too, because its panel is still shown for setting opacity.
 */
const mainLabels = { text: 'Text', shape: 'Shape', ink: 'Ink colour', image: 'Image' };

/**
 * The main panel applies colour and opacity in one patch, so the two change together. The colour
 * part comes from inColour and is spread last; if that yields nothing, the spread adds no keys and
 * just the opacity is sent.
 */
function ElementColours({ element }: { element: BcgCardElement }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const field = colourField[element.kind];
  // The cast is needed because the element union can't be indexed by a field name computed at run
  // time. A picture's null field short-circuits to null, and the panel then falls back to white,
  // as it does for text or a shape whose colour is unset; ink has its own dark fallback.
  const current = field && (element as unknown as Record<string, string | undefined>)[field];
  return (
    <>
      <BcgColorPanel
        allowOpacity
        label={mainLabels[element.kind]}
        current={current ?? (element.kind === 'ink' ? '#172A49' : white)}
        opacity={element.opacity}
        disabled={disabled}
        onApply={(colour, opacity) =>
          changeProperties(studio, {
            opacity,
            ...inColour(element, colour),
          })
        }
      />
      {element.kind === 'ink' && (
        <Group
          label="INK / DECORATIVE SIGNATURE"
          note="Ink is decorative artwork, not an authenticated legal signature."
        >
          <Stepper
            label={`Width ${valueOf(element, 'inkWidth')}`}
            less="Thinner"
            more="Thicker"
            disabled={disabled}
            onStep={(direction) => stepProperty(studio, 'inkWidth', direction)}
          />
        </Group>
      )}
      {element.kind === 'shape' && <ShapeColours element={element} />}
      <Effects element={element} />
    </>
  );
}

/**
 * The value "none" is left out because its button has a separate label and icon.
 */
const finishes = ['gold', 'silver', 'bronze'] as const;

/**
 * The icon colour panel appears for shapes whose name starts with "icon-", such as icon-phone, and
 * the corner buttons for plain rectangles.
 */
function ShapeColours({ element }: { element: BcgShapeElement }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  // The order matters: the icon colour defaults to the fill, so fill must be destructured before
  // it. An icon with no colour of its own therefore shows its fill colour until one is applied.
  const { shape, fill, stroke = white, iconColor = fill, metallic = 'none' } = element;
  const set = (patch: ElementPatch) => changeProperties(studio, patch);
  return (
    <>
      <BcgColorPanel
        label="Shape border"
        current={stroke}
        disabled={disabled}
        onApply={(colour) => set({ stroke: colour })}
      />
      {shape.startsWith('icon-') && (
        <BcgColorPanel
          label="Independent icon colour"
          current={iconColor}
          disabled={disabled}
          onApply={(colour) => set({ iconColor: colour })}
        />
      )}
      <Stepper
        label={`Border ${valueOf(element, 'borderWidth')}`}
        less="Border −"
        more="Border +"
        disabled={disabled}
        onStep={(direction) => stepProperty(studio, 'borderWidth', direction)}
      />
      <ToolGrid>
        {finishes.map((finish) => (
          <Tool
            key={finish}
            icon="sparkles-outline"
            label={`${finish} finish`}
            active={metallic === finish}
            disabled={disabled}
            onPress={() => void set({ metallic: finish })}
          />
        ))}
        <Tool
          icon="ban-outline"
          label="No metallic"
          active={metallic === 'none'}
          disabled={disabled}
          onPress={() => void set({ metallic: 'none' })}
        />
        {shape === 'rect' && (
          <>
            <Tool
              icon="square-outline"
              label="Square corners"
              disabled={disabled}
              onPress={() => void set({ radius: 0 })}
            />
            <Tool
              icon="tablet-landscape-outline"
              label="Rounded corners"
              disabled={disabled}
              onPress={() => roundCorners(studio)}
            />
          </>
        )}
      </ToolGrid>
    </>
  );
}

/**
 * Starting values for "Add shadow". They are sent whole, and colour and opacity can be changed
 * afterwards from the panel that then appears.
 */
const newShadow: BcgShadow = { color: '#000000', dx: 6, dy: 6, blur: 4, opacity: 0.5 };

/**
 * One button both adds and removes: it sends null when a shadow exists and the starting shadow
 * otherwise. Recolouring spreads the existing shadow first, so its offsets and blur survive; a
 * shadow with dx 6, dy 6 and blur 4 keeps them.
 */
function Effects({ element }: { element: BcgCardElement }) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const { shadow } = element;
  return (
    <Group label="SHADOWS AND BLUR">
      <Button
        compact
        kind="quiet"
        label={shadow ? 'Remove shadow' : 'Add shadow'}
        disabled={disabled}
        onPress={() => void changeProperties(studio, { shadow: shadow ? null : newShadow })}
      />
      {shadow && (
        <BcgColorPanel
          allowOpacity
          label="Shadow colour"
          current={shadow.color}
          opacity={shadow.opacity}
          disabled={disabled}
          onApply={(color, opacity) =>
            changeProperties(studio, { shadow: { ...shadow, color, opacity } })
          }
        />
      )}
      <Stepper
        label={`Blur ${valueOf(element, 'blurRadius')}`}
        less="Blur −"
        more="Blur +"
        disabled={disabled}
        onStep={(direction) => stepProperty(studio, 'blurRadius', direction)}
      />
    </Group>
  );
}

/** What the last uploaded logo suggests for the rest of the card. */
function LogoColours({ element }: { element: BcgCardElement | undefined }) {
  const studio = useStudio();
  const palette = useStudioState((state) => state.logoPalette);
  const disabled = useIsBusy();
  // Without suggestions the whole group stays hidden, swatches included. This return has to come
  // after the hooks above, since React needs them to run in the same order on each render.
  if (!palette?.suggested) return null;
  // Each suggestion has its own target: the background goes to the card side, the text colour to a
  // selected text, and the accent to a selected shape.
  const { background, text, accent } = palette.suggested;
  // With nothing selected, or when inColour gives no patch for the element, the tap does nothing.
  // The swatches themselves stay enabled in that case.
  const choose = (colour: string) => {
    const patch = element && inColour(element, colour);
    if (patch) void changeProperties(studio, patch);
  };
  return (
    <Group
      label="LOGO COLOURS — OPTIONAL SUGGESTIONS"
      note="Your original logo is preserved. Tap a suggestion to apply it; your other colour controls remain independent."
    >
      <Swatches
        colours={palette.colors.map(({ color }) => color)}
        nameFor={(colour) => `Logo colour ${colour}`}
        disabled={disabled}
        onChoose={choose}
      />
      <ButtonRow>
        <Button
          compact
          kind="quiet"
          label="Suggested background"
          disabled={disabled}
          onPress={() => void runSideOperation(studio, 'set-background', { color: background })}
        />
        {element?.kind === 'text' && (
          <Button
            compact
            kind="quiet"
            label="Contrasting text"
            disabled={disabled}
            onPress={() => void changeProperties(studio, { color: text })}
          />
        )}
        {element?.kind === 'shape' && (
          <Button
            compact
            kind="quiet"
            label="Accent colour"
            disabled={disabled}
            onPress={() => void changeProperties(studio, shapeColour(element, accent))}
          />
        )}
      </ButtonRow>
    </Group>
  );
}
