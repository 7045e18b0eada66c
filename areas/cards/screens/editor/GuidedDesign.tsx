/*
 * Leads through four steps, opening the fitting tool tab at each and showing what to do there. The
 * parent holds the step and this component asks for changes through onStep, while the tab is
 * written straight to the studio state. Without a step there is only a button to start, and only
 * on the layout tab. The last step offers the design check and the readiness check in place of a
 * way onward.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { checkWarnings } from '../../studio/checkDesign';
import { preparePublish } from '../../studio/publishing';
import { type ToolTab } from '../../studio/studio';
import { useIsBusy, useStudio, useStudioState } from '../studioContext';
import { pickArtwork } from './tools/ElementTools';

export type GuidedStep = 'logo' | 'colour' | 'typography' | 'publish';

interface StepWords {
  /** What its neighbours call it. */
  name: string;
  toolTab: ToolTab;
  text: string;
}

/**
 * The order of these entries is the order of the guide, so moving one changes the path. The Record
 * type demands an entry for each step. A step's key need not match its tab: 'colour' opens
 * 'background'.
 */
const steps: Record<GuidedStep, StepWords> = {
  logo: {
    name: 'Logo',
    toolTab: 'elements',
    text: 'Add your logo using the Logo control, or skip if you do not have one.',
  },
  colour: {
    name: 'Colours',
    toolTab: 'background',
    text: 'Choose a card background, gradient, accent and optional pattern. You can change both sides independently.',
  },
  typography: {
    name: 'Typography',
    toolTab: 'typography',
    text: 'Select a text object below. Preview fonts and adjust text style, size and spacing.',
  },
  publish: {
    name: 'Review',
    toolTab: 'preview',
    text: 'Inspect the front and back, save your private draft, and review design warnings before optional publishing.',
  },
};

/**
 * Object.keys returns string keys such as these in the order they were written. It is typed as
 * string[], hence the cast.
 */
const order = Object.keys(steps) as GuidedStep[];

interface GuidedDesignProps {
  /** Null while nobody is led. */
  step: GuidedStep | null;
  /**
   * Null ends the guide. The tab that is open then stays open.
   */
  onStep: (step: GuidedStep | null) => void;
}

/** Leads through the tools in the order in which most cards are made. */
export function GuidedDesign({ step, onStep }: GuidedDesignProps) {
  const studio = useStudio();
  const disabled = useIsBusy();
  const toolTab = useStudioState((state) => state.toolTab);
  // False also while no card is loaded, which keeps the readiness check switched off.
  const isDraft = useStudioState((state) => state.card?.status === 'draft');
  // Step and tab change together here. The link goes one way: a tab chosen by hand does not move
  // the step, so the guide's text stays until one of its own buttons is pressed.
  function go(next: GuidedStep) {
    onStep(next);
    studio.store.setState({ toolTab: steps[next].toolTab });
  }
  if (!step) {
    if (toolTab !== 'layout') return null;
    return (
      <Button
        compact
        kind="quiet"
        icon="compass-outline"
        label="Start guided design"
        onPress={() => go('logo')}
      />
    );
  }
  const place = order.indexOf(step);
  // Past either end the entry is undefined, and that decides the buttons. At 'logo' the place is 0
  // and order[-1] gives no way back; at 'publish' it is 3 and order[4] gives no next step, so the
  // two checks appear.
  const [previous, next] = [order[place - 1], order[place + 1]];
  return (
    <Card style={styles.guide}>
      <Text variant="overline" color="accent">
        F.09 — {step.toUpperCase()} WIZARD
      </Text>
      <Text variant="note" color="softText">
        {steps[step].text}
      </Text>
      <View style={styles.buttons}>
        {previous && (
          <Button
            compact
            kind="quiet"
            label={`Back: ${steps[previous].name}`}
            onPress={() => go(previous)}
          />
        )}
        {step === 'logo' && (
          <Button
            compact
            kind="quiet"
            label="Upload logo"
            disabled={disabled}
            onPress={() => void pickArtwork(studio, 'logo')}
          />
        )}
        {next ? (
          <Button
            compact
            kind="quiet"
            label={`Next: ${steps[next].name}`}
            onPress={() => go(next)}
          />
        ) : (
          <>
            <Button
              compact
              kind="quiet"
              label="Review design"
              disabled={disabled}
              onPress={() => void checkWarnings(studio)}
            />
            <Button
              compact
              kind="quiet"
              label="Check publishing readiness"
              disabled={disabled || !isDraft}
              onPress={() => void preparePublish(studio)}
            />
          </>
        )}
        <Button compact kind="link" label="Exit guided design" onPress={() => onStep(null)} />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  guide: { gap: spacing.small },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
