/*
 * Lays out the page on which a look is put together, from the engine through three pictures and a
 * prompt to a preview and the list of kept looks. The sections hand each other nothing: they read
 * slices of the open workspace, so what one of them changes shows in the others by way of that
 * shared state. Build starts the making, which is marked by the `running` id; while that is not
 * empty, the picture slots and the preview's buttons are blocked. A press on a kept look only sets
 * `selected`, and the parent screen then shows the detail instead of this page.
 */
import { Image } from 'expo-image';
import { useContext, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { formatCount } from '@/base/money';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Chip } from '@/ui/Chip';
import { FormSection } from '@/ui/forms/FormSection';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Pill } from '@/ui/records/Pill';
import { SectionLabel } from '@/ui/SectionLabel';
import { ShowPart } from '@/ui/ShowPart';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { radii, spacing, useColors } from '@/ui/theme';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { creditLoader, credits, priceOf, pricingLoader } from '../credits';
import { designs, designsLoader, saveTryOnDesign } from '../designs';
import { TRYON_ENGINES } from '../engines';
import { analyzeTamselDesign } from '../makeLook';
import { chooseEngine, lookPictures, previewOf, resetTryOnLook, studio } from '../studio';
import { TryOnImageSlot } from './TryOnImageSlot';

/** Where a look is put together. */
export const Studio = () => (
  <WorkspacePage>
    <Hero />
    <Engines />
    <Build />
    <Preview />
    <Gallery />
  </WorkspacePage>
);

function Hero() {
  const looks = useSlice(designs, (now) => now.myDesigns);
  // The pill with the count is left out until this holds, because a length of 0 alone doesn't tell
  // an empty gallery from one that is yet to load.
  const isKnown = useIsKnown([designsLoader], looks);
  return (
    <Card style={styles.card}>
      <View style={styles.line}>
        <Text variant="title" style={styles.fill}>
          AI Fashion TryOn
        </Text>
        {isKnown && <Pill label={`${looks.length} LOOKS`} color="accent" />}
      </View>
      <Text color="softText">
        See your fabric and style on your body before your tailor cuts the material.
      </Text>
      <View style={styles.pills}>
        <Pill label="You" />
        <Pill label="Fabric" />
        <Pill label="Style" />
      </View>
    </Card>
  );
}

/**
 * An engine that isn't active is dimmed but can still be pressed: `chooseEngine` selects it all
 * the same and puts a "coming soon" line into `status`, which Build shows. If no engine has the
 * chosen key, the subtitle stays empty.
 */
function Engines() {
  const workspace = useWorkspace();
  const chosen = useSlice(studio, (now) => now.engine);
  return (
    <FormSection title="TryOn Engine">
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={styles.engines}
        contentContainerStyle={styles.engineRow}
      >
        {TRYON_ENGINES.map(({ key, label, active }) => (
          <View key={key} style={!active && styles.dimmed}>
            <Chip
              label={label}
              selected={key === chosen}
              onPress={() => chooseEngine(workspace, key)}
            />
          </View>
        ))}
      </ScrollView>
      <Text variant="note" color="mutedText">
        {TRYON_ENGINES.find(({ key }) => key === chosen)?.subtitle}
      </Text>
    </FormSection>
  );
}

/**
 * The button passes on nothing but the workspace, so the pictures and the prompt have to be in
 * their slices before it is pressed. `status` comes from the studio and is announced by screen
 * readers when it changes, while `charge` belongs to the credits; each takes up no room while it
 * is an empty string.
 */
function Build() {
  const workspace = useWorkspace();
  const { prompt, status, running } = useSlice(studio, (now) => now);
  const { charge, pricing, balance } = useSlice(credits, (now) => now);
  // `running` is an id, and an empty string means that nothing is being made. The prompt isn't
  // blocked meanwhile, only the slots and the button are.
  const isBusy = running !== '';
  // Price and balance come from two loaders. The line with the cost waits for both, so that
  // starting values don't pass for a real price or an empty account.
  const isPriceKnown = useIsKnown([pricingLoader, creditLoader]);
  return (
    <FormSection title="Build Your Look">
      <View style={styles.slots}>
        <TryOnImageSlot slot="body" disabled={isBusy} />
        <TryOnImageSlot slot="fabric" disabled={isBusy} />
        <TryOnImageSlot slot="design" disabled={isBusy} />
      </View>
      <TextField
        multiline
        hidesLabel
        label="Your outfit"
        placeholder="Describe your dream outfit: long sleeve senator, gold embroidery, premium finish..."
        value={prompt}
        onChangeText={(text) => studio.change(workspace, { prompt: text })}
      />
      {charge !== '' && (
        <Text variant="note" color="mutedText">
          {charge}
        </Text>
      )}
      {status !== '' && (
        <Text variant="label" accessibilityLiveRegion="polite">
          {status}
        </Text>
      )}
      <Button
        label="Create My Outfit"
        busy={isBusy}
        busyLabel="Creating Look..."
        onPress={() => void analyzeTamselDesign(workspace)}
      />
      {isPriceKnown && (
        <Text variant="caption" color="mutedText" style={styles.centred}>
          {`Cost: ${priceOf(pricing)} • Credits: ${formatCount(balance)}`}
        </Text>
      )}
    </FormSection>
  );
}

/**
 * Shows what `previewOf` picks, and nothing at all without a picture. With a fabric and a style
 * but no result yet, it is the style; after a failure it is the person's own photo, if there is
 * one. That photo alone, before any failure, gives no preview.
 */
function Preview() {
  const workspace = useWorkspace();
  const look = useSlice(studio, (now) => now);
  const picture = previewOf(
    look,
    useSlice(lookPictures, (now) => now),
  );
  const showPart = useContext(ShowPart);
  const part = useRef<View>(null);
  // Begins with the picture that is there at the first render, so a look finished earlier doesn't
  // move the page when somebody comes back to it.
  const seen = useRef(look.generatedImage);
  // The hooks stand above this return, since React needs the same ones in the same order on every
  // render, with a picture or without.
  if (!picture) return null;
  const isBusy = look.running !== '';
  /** A finished look comes into sight, once. */
  const showNewLook = () => {
    // Runs on layout because only then does the view have a place to scroll to. Layout can fire
    // again for the same picture, for example when the section changes its height; `seen` has been
    // updated by then, so the page doesn't jump a second time. A change back to null is noted too,
    // but shows nothing.
    const isNew = look.generatedImage !== seen.current;
    seen.current = look.generatedImage;
    if (isNew && look.generatedImage && part.current) showPart(part.current, true);
  };
  // A new picture means a new key, so React mounts the view afresh and `onLayout` fires even if
  // the size is the same as before. `seen` is held by Preview itself and outlives this.
  return (
    <View key={look.generatedImage} ref={part} onLayout={showNewLook}>
      <FormSection title="Runway Preview">
        <Image
          source={picture}
          accessibilityLabel="Preview of your look"
          contentFit="contain"
          style={styles.preview}
        />
        {look.analysisText !== '' && (
          <View style={styles.words}>
            <SectionLabel>TRYON ANALYSIS</SectionLabel>
            <Text color="softText">{look.analysisText}</Text>
          </View>
        )}
        <ButtonRow>
          <Button
            kind="quiet"
            label="Save Look"
            disabled={isBusy}
            onPress={() => void saveTryOnDesign(workspace)}
          />
          <Button
            kind="quiet"
            label="Clear"
            disabled={isBusy}
            onPress={() => resetTryOnLook(workspace)}
          />
        </ButtonRow>
      </FormSection>
    </View>
  );
}

/**
 * Rows drawn at first, and added by each "Show more". With 45 looks the count goes 20, 40, 60: the
 * last slice ends at 45, and the button disappears because 45 is not above 60.
 */
const pageLength = 20;

/**
 * `count` limits only what is drawn, as the looks are already in the slice. It is local state, so
 * the list is back at its first length after a look has been opened, which takes the whole studio
 * off the screen.
 */
function Gallery() {
  const workspace = useWorkspace();
  const colors = useColors();
  const kept = useSlice(designs, (now) => now.myDesigns);
  const [count, setCount] = useState(pageLength);
  return (
    <FormSection title="My Fashion Gallery" note="Saved AI looks and tailor-ready styles">
      <RecordsStatus
        loader={designsLoader}
        records={kept}
        empty={{
          icon: 'images-outline',
          title: 'No runway looks yet',
          note: 'Your generated TAMSEL2M fashion previews will appear here.',
        }}
      />
      {kept.length > 0 && (
        <Card padded={false}>
          {kept.slice(0, count).map(({ id, title, status, engine, generatedImage }, index) => (
            <ListRow
              key={id}
              inset
              chevron
              separator={index > 0}
              title={title || 'TAMSEL2M Design'}
              note={`${status || 'saved'} · ${engine || 'pending engine'}`}
              leading={
                <View style={[styles.thumbnail, { backgroundColor: colors.raised }]}>
                  {generatedImage ? (
                    <Image source={generatedImage} contentFit="cover" style={styles.thumbnail} />
                  ) : (
                    <Icon name="image-outline" color="mutedText" />
                  )}
                </View>
              }
              onPress={() => designs.change(workspace, { selected: id })}
            />
          ))}
        </Card>
      )}
      {kept.length > count && (
        <Button
          compact
          kind="quiet"
          label="Show more"
          onPress={() => setCount(count + pageLength)}
        />
      )}
    </FormSection>
  );
}

/**
 * `engines` reaches out by the gutter on both sides and `engineRow` pads by the same amount, so
 * the first chip lines up with the text while the row scrolls to the edge; the two have to change
 * together. `thumbnail` serves both the frame and the picture in it, which keeps them the same
 * size.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  // To both edges of the screen.
  engines: { marginHorizontal: -spacing.gutter },
  engineRow: { gap: spacing.small, paddingHorizontal: spacing.gutter },
  dimmed: { opacity: 0.6 },
  slots: { flexDirection: 'row', gap: 10 },
  centred: { textAlign: 'center' },
  preview: { width: '100%', aspectRatio: 3 / 4, borderRadius: radii.large },
  words: { gap: spacing.tiny },
  thumbnail: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.tile,
    overflow: 'hidden',
  },
});
