/*
 * Gives the pages of the entry form a common frame: header, optional progress bar, scrollable
 * workspace content and a shield against double presses. One `onBack` serves both the header and
 * `useBack`, so the two ways back lead to the same place.
 */
import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { StepBar } from '@/ui/records/StepBar';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { spacing } from '@/ui/theme';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';

interface StepPageProps extends PropsWithChildren {
  title: string;
  /** From 0, for the pages that follow each other. */
  step?: number;
  onBack: () => void;
}

/**
 * Must match the number of pages that pass a `step`, as both the note and the bar are built from
 * it.
 */
const stepCount = 3;

/** A page of the form for finished works. */
export function StepPage({ title, step, onBack, children }: StepPageProps) {
  useBack(onBack);
  // Compared with undefined because the first step is 0, which a plain truth test would drop. Step
  // 1 reads "2 of 3", and its bar gets true, false, false: only earlier pages count as done.
  const place = step === undefined ? '' : ` · ${step + 1} of ${stepCount}`;
  return (
    <View style={styles.page}>
      <ScreenHeader title={title} note={`T/B Catalog · completed work${place}`} onBack={onBack} />
      {step !== undefined && (
        <View style={styles.bar}>
          <StepBar
            steps={Array.from({ length: stepCount }, (_, index) => index < step)}
            open={step}
          />
        </View>
      )}
      <WorkspacePage>{children}</WorkspacePage>
      <DoublePressShield />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  bar: { flexDirection: 'row', paddingHorizontal: spacing.gutter, paddingVertical: spacing.tiny },
});
