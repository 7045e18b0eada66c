/*
 * Shows the biography presentation with a sample story and controls that imitate the owner's
 * choices. Switches and section chips change local state, from which one data object is built and
 * handed to the same component that presents a biography. Leaving the page discards the choices,
 * as they live only in this component.
 */
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { inTitle } from '@/base/inWords';
import { type PresentationSection, presentationSections } from '@/contract/biography/records';
import { useLeave } from '@/navigation/useLeave';
import { Banner } from '@/ui/Banner';
import { Card } from '@/ui/Card';
import { Chip } from '@/ui/Chip';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { MirelBiographyPresentation } from './MirelBiographyPresentation';
import { sampleClaims, sampleStory } from './sampleBiography';

/**
 * The keys double as the names of the state fields, and their order is the order of the rows. A
 * new switch needs an initial value in the state as well, because each row reads its value by this
 * key.
 */
const switches = {
  name: 'Show approved display name',
  title: 'Show approved professional title',
  timeline: 'Enable career timeline',
  unpublished: 'Show unpublished / empty state',
};
/**
 * Needed for the cast below, since Object.keys is typed as returning plain strings.
 */
type Switch = keyof typeof switches;

/** How a biography is presented, with an invented one. Nothing is read, sent or kept. */
export function MirelDesignPreview() {
  const leave = useLeave();
  const [on, setOn] = useState({ name: true, title: true, timeline: true, unpublished: false });
  // Starts with every section visible.
  const [visible, setVisible] = useState<readonly PresentationSection[]>(presentationSections);
  // Memoized so that the presentation rebuilds its model only when a control changes. The
  // unpublished switch swaps the story for null and leaves the other choices as they are. Approval
  // of the portrait is fixed at false, and no control here alters it. The sections are copied
  // because the state holds them as a readonly list.
  const data = useMemo(
    () => ({
      story: on.unpublished ? null : sampleStory,
      displayName: 'Ngozi Balogun',
      professionalTitle: 'Infrastructure and communications specialist',
      portraitUrl: '',
      sources: sampleClaims,
      choices: {
        nameApproved: on.name,
        titleApproved: on.title,
        portraitApproved: false,
        visibleSections: [...visible],
        timelineEnabled: on.timeline,
      },
    }),
    [on, visible],
  );
  // A section switched off and on again lands at the end: [a, b, c] without a is [b, c], and then
  // [b, c, a]. The chips keep their own order, as they are drawn from presentationSections.
  // Working from the previous state keeps quick successive taps from undoing one another.
  const toggle = (section: PresentationSection) =>
    setVisible((before) =>
      before.includes(section) ? before.filter((other) => other !== section) : [...before, section],
    );

  return (
    <Screen
      header={
        <ScreenHeader title="Professional biography" note="STAGE 7 DESIGN REVIEW" onBack={leave} />
      }
    >
      <Banner
        kind="info"
        message="FICTIONAL DESIGN SAMPLE · No account information is read or published. This is not a verified professional profile."
      />
      <MirelBiographyPresentation data={data} />
      <View style={styles.words}>
        <Text variant="strong">Presentation controls (preview only)</Text>
        <Text variant="note" color="mutedText">
          These simulate owner choices; they do not update biography consent or publication.
        </Text>
      </View>
      <Card padded={false}>
        {(Object.keys(switches) as Switch[]).map((name) => (
          <SwitchRow
            key={name}
            inset
            title={switches[name]}
            value={on[name]}
            onChange={(value) => setOn({ ...on, [name]: value })}
          />
        ))}
      </Card>
      <SectionLabel>Visible biography sections</SectionLabel>
      <View style={styles.chips}>
        {presentationSections.map((section) => (
          <Chip
            key={section}
            isMultiple
            label={inTitle(section)}
            selected={visible.includes(section)}
            onPress={() => toggle(section)}
          />
        ))}
      </View>
      <Text variant="note" color="mutedText">
        Portrait remains hidden unless an owner approves a specific portrait. Qualifications remain
        labelled with their actual Mirel verification outcomes.
      </Text>
    </Screen>
  );
}

const styles = StyleSheet.create({
  words: { gap: spacing.tiny },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
});
