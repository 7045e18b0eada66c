/*
 * Renders a biography from the owner's story, claims and choices. The raw data is first turned
 * into a presentation model, and everything below reads the model and not the data. Unless the
 * model is published, an empty state is all that appears. Otherwise the head and the short text
 * stand above the full story, which opens on request and holds sections, credentials and a
 * timeline that opens separately.
 */
import { useMemo, useState } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';

import {
  buildMirelPresentation,
  type MirelPresentation,
  mirelTrustLabel,
} from '@/contract/biography/presentation';
import type { MirelClaim, MirelPresentationInput } from '@/contract/biography/records';
import { sharedPicture } from '@/server/storageDownloads';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text, type TextProps } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';

/** An approved biography, as its owner presents it. */
export function MirelBiographyPresentation({ data }: { data: MirelPresentationInput }) {
  // Rebuilt when data is another object, even with equal contents. Callers should therefore keep
  // the object stable between renders, as the design preview does with its own useMemo.
  const model = useMemo(() => buildMirelPresentation(data), [data]);
  const [isOpen, setOpen] = useState(false);
  // Every status but 'published' ends here, before any part of the model is shown. The hooks stand
  // above this return because React needs them called in the same order on each render.
  if (model.status !== 'published') {
    return (
      <EmptyState
        icon="document-text-outline"
        title="A professional story will appear here"
        note="Only a biography reviewed and approved by its owner can be presented. No draft or private evidence is visible."
      />
    );
  }
  // Opening adds the full story below the card; the short text stays in place either way.
  return (
    <View style={styles.presentation}>
      <Hero model={model} />
      <Card style={styles.card}>
        <SectionLabel>At a glance</SectionLabel>
        <Text variant="heading">Professional introduction</Text>
        <StoryText color="softText">{model.shortText}</StoryText>
        <Button
          compact
          kind="quiet"
          label={isOpen ? 'Show less' : 'Read full biography'}
          accessibilityLabel={isOpen ? 'Collapse full biography' : 'Read full biography'}
          hint="Expands the owner-approved professional narrative"
          onPress={() => setOpen(!isOpen)}
          style={styles.read}
        />
        <Text variant="caption" color="mutedText" style={styles.centred}>
          Published version · Approved by its owner
        </Text>
      </Card>
      {isOpen ? (
        <FullStory model={model} />
      ) : (
        <Text variant="note" color="mutedText">
          The full professional journey, qualifications and milestones are available in the approved
          biography.
        </Text>
      )}
    </View>
  );
}

/** Readers may enlarge it up to twice. Narrow phones get smaller letters. */
function StoryText(props: TextProps) {
  // At a width of 369 the text uses the note variant, at 370 the body variant. The caller's props
  // are spread last, so they win over the variant and the limit set here.
  const isNarrow = useWindowDimensions().width < 370;
  return (
    <Text selectable variant={isNarrow ? 'note' : 'body'} maxFontSizeMultiplier={2} {...props} />
  );
}

function Hero({ model }: { model: MirelPresentation }) {
  const colors = useColors();
  // The same limit of 370 as for the story text, here choosing the smaller heading for the name.
  const isNarrow = useWindowDimensions().width < 370;
  // Also used in the spoken label of the portrait, so that label is never left without a subject.
  // Only a missing name is replaced, since ?? lets an empty one through.
  const name = model.name ?? 'Professional biography';
  return (
    <View style={styles.card}>
      <SectionLabel>Orvanta · Professional biography</SectionLabel>
      <View style={styles.hero}>
        {model.portrait ? (
          <Image
            accessibilityLabel={`${name} approved portrait`}
            source={{ uri: sharedPicture(model.portrait) }}
            style={styles.portrait}
          />
        ) : (
          <View style={[styles.placeholder, { backgroundColor: colors.raised }]}>
            <Icon name="person" size={32} color="mutedText" />
          </View>
        )}
        <View style={styles.words}>
          <Text variant={isNarrow ? 'heading' : 'title'} maxFontSizeMultiplier={2}>
            {name}
          </Text>
          {model.title && <Text color="softText">{model.title}</Text>}
        </View>
      </View>
      <View style={styles.publication}>
        <Icon name="checkmark-circle" size={16} color="accent" />
        <Text variant="note" color="accent" style={styles.words}>
          Owner-approved publication
        </Text>
        <Text variant="caption" color="mutedText">
          {(model.style ?? '').toUpperCase()} STYLE
        </Text>
      </View>
    </View>
  );
}

/**
 * Sections, paragraphs and claims appear in the order the model gives them. Credentials and
 * timeline are left out together with their headings when their lists are empty. The component
 * exists only while the biography is open.
 */
function FullStory({ model }: { model: MirelPresentation }) {
  const { sections, credentials, timeline } = model;
  return (
    <View style={styles.story}>
      <Text variant="heading">The professional story</Text>
      {sections
        // The introduction stands above.
        .filter(({ id }) => id !== 'introduction')
        .map(({ heading, paragraphs }, index) => (
          <View key={index} style={styles.part}>
            <SectionLabel>{heading}</SectionLabel>
            {paragraphs.map((text, place) => (
              <StoryText key={place}>{text}</StoryText>
            ))}
          </View>
        ))}
      {credentials.length > 0 && (
        <View style={styles.part}>
          <Text variant="strong">Qualifications & credentials</Text>
          <Text variant="note" color="mutedText">
            Shown as recorded by Mirel. Verification outcomes are provided by Mirel, not
            independently determined by this biography.
          </Text>
          {credentials.map((claim) => (
            <View key={claim.id} style={styles.credential}>
              <StoryText>{claim.statement}</StoryText>
              <TrustLine claim={claim} />
            </View>
          ))}
        </View>
      )}
      {timeline.length > 0 && <Timeline claims={timeline} />}
    </View>
  );
}

/**
 * One flag drives icon, color and weight together, so a claim that is not verified cannot take on
 * part of the verified look. The wording comes from mirelTrustLabel, which the timeline uses too.
 */
function TrustLine({ claim }: { claim: MirelClaim }) {
  const { text, isVerified } = mirelTrustLabel(claim);
  return (
    <View style={styles.trust}>
      <Icon
        name={isVerified ? 'checkmark-circle' : 'information-circle-outline'}
        size={16}
        color={isVerified ? 'accent' : 'mutedText'}
      />
      <Text
        variant={isVerified ? 'label' : 'note'}
        color={isVerified ? 'accent' : 'mutedText'}
        style={isVerified && styles.verified}
      >
        {text}
      </Text>
    </View>
  );
}

/**
 * Takes four digits from the very start of the text: '2019-06-01' gives '2019', while 'June 2019'
 * and an empty date give an empty string. Nothing is parsed as a date, so no time zone can shift
 * the year.
 */
const yearOf = (date: string): string => /^\d{4}/.exec(date)?.[0] ?? '';

/**
 * Claims from '2015-03-01' to '2019-11-30' read 2015 — 2019; with an empty end date, only the
 * start year is shown. The open state lives here, so collapsing the full biography unmounts it and
 * the timeline is closed the next time.
 */
function Timeline({ claims }: { claims: readonly MirelClaim[] }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={styles.part}>
      <Touchable
        accessibilityLabel={isOpen ? 'Hide professional timeline' : 'Show professional timeline'}
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={styles.opener}
      >
        <Text variant="strong" style={styles.words}>
          Career timeline
        </Text>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={20} color="mutedText" />
      </Touchable>
      {isOpen &&
        claims.map((claim) => (
          <View key={claim.id} style={styles.credential}>
            <Text variant="label" color="accent">
              {yearOf(claim.start_date)}
              {claim.end_date !== '' && ` — ${yearOf(claim.end_date)}`}
            </Text>
            <StoryText>{claim.statement}</StoryText>
            <Text variant="note" color="mutedText">
              {mirelTrustLabel(claim).text}
            </Text>
          </View>
        ))}
    </View>
  );
}

/**
 * Common to the portrait and its placeholder. The placeholder sets its height after spreading
 * this, which makes it a square of 108 by 108 in place of 108 by 135; in the reverse order the 135
 * would win.
 */
const picture = { width: 108, height: 135, borderRadius: radii.large };

/**
 * The words style gives text the remaining width of its row, which lets long names wrap beside the
 * portrait.
 */
const styles = StyleSheet.create({
  presentation: { gap: spacing.medium },
  card: { gap: spacing.small },
  hero: { flexDirection: 'row', alignItems: 'center', gap: 18, marginVertical: spacing.tiny },
  portrait: picture,
  placeholder: { ...picture, height: 108, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1, gap: spacing.tiny },
  publication: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  read: { marginTop: spacing.tiny },
  centred: { textAlign: 'center' },
  story: { gap: spacing.gutter },
  part: { gap: spacing.snug },
  credential: { gap: spacing.tiny },
  trust: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  verified: { fontWeight: '700' },
  opener: { flexDirection: 'row', alignItems: 'center', minHeight: sizes.touch },
});
