/*
 * Leads from a template to a saved card in three steps, with draft.step deciding which page is
 * drawn. The draft belongs to the caller: pages send partial changes, which are merged here and
 * passed up whole. A blank card skips the details and review pages and is created straight from
 * the first one. The details and review pages share one way of drawing the card, built anew from
 * the draft, so they show what creating would use.
 */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import type { BcgCardDocument, CardSide } from '@/contract/cards/document';
import { cardSides } from '@/contract/cards/document';
import { useBack } from '@/navigation/useBack';
import { Button } from '@/ui/Button';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { column, radii, spacing } from '@/ui/theme';
import { createFromTemplate } from '../../studio/creation';
import { tell } from '../../studio/studio';
import { type BcgTemplateContact, templateOf } from '../../templates/catalogue';
import { BcgCardCanvas, heightFor } from '../canvas/BcgCardCanvas';
import { useIsBusy, useStudio } from '../studioContext';
import { useLittleRoom } from '../useLittleRoom';
import { BcgTemplateGallery } from './BcgTemplateGallery';
import { BlankSize } from './BlankSize';
import { type Draft, documentOf, refuseBlank, type TemplateStep } from './draft';
import { MyCards } from './MyCards';
import { StudioPage } from './StudioPage';
import { WayChoice, type WayChoiceProps } from './WayChoice';

interface TemplatePagesProps {
  draft: Draft;
  onChange: (draft: Draft) => void;
  choice: WayChoiceProps;
}

/** From a template to an editable card: choose a design, enter the details, look at both sides. */
export function TemplatePages({ draft, onChange, choice }: TemplatePagesProps) {
  const studio = useStudio();
  const disabled = useIsBusy();
  // The merge is shallow. A nested value such as contact must come complete, or its other fields
  // are lost.
  const change = (part: Partial<Draft>) => onChange({ ...draft, ...part });
  const isBlank = draft.template === 'blank';

  // Creates the card from the current draft. On success the step returns to 'browse' while the
  // contact details stay for the next card; on a falsy result the person stays on the same page
  // with everything typed.
  async function create() {
    // This check must come before documentOf, which quietly replaces a size outside 100 to 5000
    // with the usual one. A typed width of 50 on a landscape card would otherwise come out as
    // 1050.
    const refusal = isBlank && refuseBlank(draft);
    if (refusal) tell(studio, refusal);
    else if (await createFromTemplate(studio, documentOf(draft))) change({ step: 'browse' });
  }

  const fill = { style: styles.fill };
  // The early returns stand after the hooks above, so React sees the same hooks in the same order
  // at whichever step the draft is.
  if (draft.step === 'contact') {
    return (
      <DetailsPage
        draft={draft}
        onChange={change}
        next={<Button label="Review card" onPress={() => change({ step: 'review' })} {...fill} />}
      />
    );
  }
  if (draft.step === 'review') {
    return (
      <ReviewPage
        draft={draft}
        onChange={change}
        next={<Button label="Create editable card" busy={disabled} onPress={create} {...fill} />}
      />
    );
  }
  return (
    <StudioPage
      footer={
        <Footer step="browse">
          {isBlank ? (
            <Button label="Create blank card" busy={disabled} onPress={create} {...fill} />
          ) : (
            <Button
              label="Continue to contact details"
              disabled={disabled}
              onPress={() => change({ step: 'contact' })}
              {...fill}
            />
          )}
        </Footer>
      }
    >
      <MyCards />
      <WayChoice {...choice} />
      {isBlank && <BlankSize draft={draft} onChange={change} />}
      <BcgTemplateGallery
        selected={draft.template}
        contacts={draft.contact}
        onSelect={(template) => change({ template })}
      />
      <View style={styles.group}>
        <SectionLabel>F.01–F.04 — Professional templates</SectionLabel>
        <Text variant="note" color="mutedText">
          {templateOf(draft.template).description} Choose any professional design, or a genuinely
          blank canvas. Every element can be edited after creation.
        </Text>
      </View>
    </StudioPage>
  );
}

/**
 * The Record type makes the compiler ask for a line here when a step is added to TemplateStep.
 */
const stepLines: Record<TemplateStep, string> = {
  browse: 'STEP 1 OF 3 · CHOOSE YOUR DESIGN',
  contact: 'STEP 2 OF 3 · ENTER YOUR DETAILS',
  review: 'STEP 3 OF 3 · REVIEW FRONT & BACK',
};

interface FooterProps {
  step: TemplateStep;
  /**
   * Left out on the first page, which has no earlier step, and the Previous button is then not
   * drawn.
   */
  onBack?: () => void;
  children: React.ReactNode;
}

const Footer = ({ step, onBack, children }: FooterProps) => (
  <View style={styles.group}>
    <Text variant="overline" color="mutedText" style={styles.step}>
      {stepLines[step]}
    </Text>
    <View style={styles.navigation}>
      {onBack && <Button kind="quiet" label="Previous" onPress={onBack} />}
      {children}
    </View>
  </View>
);

interface StepPageProps {
  draft: Draft;
  onChange: (part: Partial<Draft>) => void;
  /** The button that leads on. */
  next: React.ReactNode;
}

interface DetailField {
  key: keyof BcgTemplateContact;
  /**
   * Also the label for screen readers, with "Card " in front.
   */
  label: string;
  /** Where the template prints it largest. */
  side: CardSide;
  /**
   * Leaving it out means ordinary text, with words capitalised. Setting it also turns capitals
   * off, as email addresses and websites need.
   */
  keyboard?: 'phone-pad' | 'email-address' | 'url';
}

/**
 * The order here is the order on the page. The side makes the preview follow the typing: focusing
 * the phone number turns it to the back, focusing the tagline turns it to the front again.
 */
const detailFields: DetailField[] = [
  { key: 'name', label: 'Name', side: 'front' },
  { key: 'role', label: 'Profession or title', side: 'front' },
  { key: 'company', label: 'Company or brand', side: 'front' },
  { key: 'phone', label: 'Phone number', side: 'back', keyboard: 'phone-pad' },
  { key: 'email', label: 'Email address', side: 'back', keyboard: 'email-address' },
  { key: 'website', label: 'Website', side: 'back', keyboard: 'url' },
  { key: 'tagline', label: 'Tagline', side: 'front' },
];

/**
 * Edits the contact while a live preview stays in the header, outside the scrolled fields. Each
 * keystroke sends the full contact with one key replaced, cut to 100 characters even if the field
 * lets more through.
 */
function DetailsPage({ draft, onChange, next }: StepPageProps) {
  const [side, setSide] = useState<CardSide>('front');
  // With little room the preview shrinks from 0.27 to 0.2 of the window height and the side switch
  // goes. The side still follows the focused field. StudioPage drops the footer by the same hook,
  // so the button that leads on is away until there is room again.
  const isTight = useLittleRoom();
  const back = () => onChange({ step: 'browse' });
  // The same function serves the header, the Previous button and useBack, so these ways back all
  // end at the same step.
  useBack(back);
  return (
    <StudioPage
      header={
        <>
          <ScreenHeader title={templateOf(draft.template).name} onBack={back} />
          <View style={styles.preview}>
            <Preview document={documentOf(draft)} side={side} share={isTight ? 0.2 : 0.27} />
            {!isTight && (
              <Segments
                selected={side}
                onSelect={setSide}
                segments={[
                  { value: 'front', label: 'Front' },
                  { value: 'back', label: 'Back' },
                ]}
              />
            )}
          </View>
        </>
      }
      footer={
        <Footer step="contact" onBack={back}>
          {next}
        </Footer>
      }
    >
      <Text variant="note" color="mutedText">
        F.09 — Your details are used only for the card being created. Replace or omit any
        placeholder before publishing.
      </Text>
      {detailFields.map(({ key, label, keyboard, ...field }) => (
        <TextField
          key={key}
          label={label}
          accessibilityLabel={`Card ${label}`}
          placeholder={label}
          value={draft.contact[key]}
          maxLength={100}
          keyboardType={keyboard}
          autoCapitalize={keyboard ? 'none' : 'words'}
          // The samples go with the first letter that is typed.
          selectTextOnFocus
          onFocus={() => setSide(field.side)}
          onChangeText={(text) =>
            onChange({ contact: { ...draft.contact, [key]: text.slice(0, 100) } })
          }
        />
      ))}
    </StudioPage>
  );
}

function ReviewPage({ draft, onChange, next }: StepPageProps) {
  // Goes back one step, to the details, and not to the gallery. The draft keeps its contact, so
  // nothing has to be typed again.
  const back = () => onChange({ step: 'contact' });
  useBack(back);
  // Built once per render and used for both sides, so front and back show the same state of the
  // draft.
  const document = documentOf(draft);
  return (
    <StudioPage
      header={<ScreenHeader title={templateOf(draft.template).name} onBack={back} />}
      footer={
        <Footer step="review" onBack={back}>
          {next}
        </Footer>
      }
    >
      {cardSides.map((side) => (
        <View key={side} style={styles.group}>
          <SectionLabel>{side === 'front' ? 'Front' : 'Back'}</SectionLabel>
          <Preview document={document} side={side} />
        </View>
      ))}
      <Text variant="note" color="mutedText">
        {templateOf(draft.template).description}
      </Text>
    </StudioPage>
  );
}

interface PreviewProps {
  document: BcgCardDocument;
  side: CardSide;
  /** The most of the screen's height that it may take. */
  share?: number;
}

/**
 * Draws one side as wide as the column allows, unless that makes it taller than its share of the
 * window. With share 0.27 of an 800 high window, 216 is the most height: a 1050 × 600 card could
 * then be 378 wide, so a room of 343 decides, while a 600 × 1050 card is held to about 123.
 */
function Preview({ document, side, share = 1 }: PreviewProps) {
  const window = useWindowDimensions();
  // The column stops growing at maxWidth on wide windows, and the gutters on both sides come off
  // after that.
  const room = Math.min(window.width, column.maxWidth) - 2 * spacing.gutter;
  const fitting = (window.height * share * room) / heightFor(room, document);
  return (
    <View style={styles.card}>
      <BcgCardCanvas document={document} side={side} width={Math.min(room, fitting)} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  group: { gap: spacing.small },
  step: { textAlign: 'center' },
  preview: { gap: spacing.snug, paddingHorizontal: spacing.gutter, paddingBottom: spacing.snug },
  card: { alignSelf: 'center', borderRadius: radii.tile, overflow: 'hidden' },
  navigation: { flexDirection: 'row', gap: 10 },
});
