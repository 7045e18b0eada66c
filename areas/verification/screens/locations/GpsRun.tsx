/*
 * Renders a GPS collection while it runs and once it has finished. The stage and the samples come
 * from the store in `locations` and are handed down as props; nothing here starts, stops or
 * changes a collection. The number of samples taken so far drives the count, the bar and the
 * choice of the next row. The stage decides the wording and whether that next row shows a spinner.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { dateFormat } from '@/base/dates';
import {
  type LocationSample,
  type LocationType,
  samplesNeeded,
} from '@/contract/verification/records';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { GpsStage, Locations } from '../../locations/locations';
import { Notice, ProgressBar } from '../pieces';

interface GpsRunProps {
  locations: Locations;
  kind: LocationType;
}

/** The progress of a running or finished collection. */
export function GpsRun({ locations, kind }: GpsRunProps) {
  // Without a selector this subscribes to the whole state, so a new sample and a new stage both
  // redraw the page.
  const { stage, samples } = useStore(locations.store);
  const isComplete = stage === 'complete';
  // With 1 of 3 samples the share is 0.333…, which the label shows as 33%. The bar gets the
  // unrounded share and rounds it by itself.
  const share = samples.length / samplesNeeded;
  const place = kind === 'residence' ? 'Residence' : 'Workplace';
  return (
    <>
      <Text variant="title">
        {isComplete ? `${place} evidence captured` : `Collecting ${kind} GPS evidence`}
      </Text>
      <Text color="softText">
        Stay at your declared {kind} while Orvanta collects three precise GPS samples. Keep location
        services on and avoid moving around.
      </Text>
      <View style={styles.share}>
        <Text variant="label">{`${samples.length} of ${samplesNeeded} samples completed`}</Text>
        <Text variant="label" color="accent">{`${Math.round(share * 100)}%`}</Text>
      </View>
      <ProgressBar fraction={share} />
      <Card padded={false}>
        <Text variant="strong" style={styles.title}>
          Capture progress
        </Text>
        {Array.from({ length: samplesNeeded }, (_, index) => (
          <SampleRow
            key={index}
            number={index + 1}
            sample={samples[index]}
            isNext={index === samples.length}
            stage={stage}
          />
        ))}
      </Card>
      <Checks stage={stage} samples={samples} />
      <Notice
        text={
          isComplete
            ? 'GPS evidence was received for review; your location has not yet been verified.'
            : 'Your samples will be submitted to this Human Verification case after collection.'
        }
      />
      {stage === 'submitting' && (
        <Text variant="note" color="softText" accessibilityLiveRegion="polite">
          Submitting the collected evidence. Please keep this screen open.
        </Text>
      )}
    </>
  );
}

/**
 * The same props go on to `describeSample`, so a row's icon, caption and note are worked out from
 * the same facts.
 */
interface SampleRowProps {
  number: number;
  sample?: LocationSample;
  /** All samples before it are done. */
  isNext: boolean;
  stage: GpsStage;
}

/**
 * A captured sample wins over the stage: its row keeps the check mark whatever happens later.
 * Without a sample the row shows a spinner if it is being captured, and otherwise an empty circle.
 */
function SampleRow({ number, sample, isNext, stage }: SampleRowProps) {
  // One row at most can be capturing. With 1 sample taken, the row at index 1 (sample 2) is next;
  // once all are taken, `samples.length` is past the last index and no row is.
  const isCapturing = isNext && stage === 'capturing';
  return (
    <ListRow
      inset
      separator
      title={`Sample ${number}`}
      note={describeSample({ number, sample, isNext, stage })}
      leading={
        isCapturing ? (
          <Spinner size={22} />
        ) : (
          <Icon
            name={sample ? 'checkmark-circle' : 'ellipse-outline'}
            size={22}
            color={sample ? 'accent' : 'mutedText'}
          />
        )
      }
      trailing={
        <Text variant="caption" color={sample || isCapturing ? 'accent' : 'mutedText'}>
          {sample ? 'Captured' : isCapturing ? 'Capturing' : 'Pending'}
        </Text>
      }
    />
  );
}

/**
 * Seconds are included because samples taken within the same minute would otherwise show the same
 * time.
 */
const formatClock = dateFormat({ hour: 'numeric', minute: '2-digit', second: '2-digit' });

/**
 * Picks the note by the first condition that holds, so the order matters. With no samples and the
 * stage 'permission', row 1 says that permission is being requested, while the later rows wait for
 * the previous sample.
 */
function describeSample({ number, sample, isNext, stage }: SampleRowProps): string {
  if (sample) {
    const time = formatClock(sample.capturedAt);
    return `Accuracy ${Math.round(sample.accuracy)} m · ${time}`;
  }
  if (isNext && stage === 'capturing') return 'Hold still while we record this sample';
  // Only row 1 gets past this line, so the two texts below describe the preparation before the
  // first sample.
  if (number > 1) return 'Waiting for previous sample';
  return stage === 'permission'
    ? 'Requesting location permission…'
    : 'Preparing secure location challenge…';
}

/**
 * Sums up the run from the stage and the samples it is given; it asks the device nothing itself.
 */
function Checks({ stage, samples }: { stage: GpsStage; samples: LocationSample[] }) {
  // Undefined until the first sample arrives, which is why two of the results below have a waiting
  // text.
  const last = samples.at(-1);
  // One mocked sample is enough, and later samples don't clear the flag. The accuracy, by
  // contrast, is that of the latest sample alone.
  const isMocked = samples.some(({ mocked }) => mocked);
  // The keys serve as captions and as React keys, and their order is the order of the columns. Any
  // stage but 'permission' reads as 'Granted', which relies on GpsScreen showing the introduction
  // instead while the stage is 'idle' or 'error'.
  const checks = {
    Permission: stage === 'permission' ? 'Requested' : 'Granted',
    'GPS accuracy': last ? `${Math.round(last.accuracy)} m` : 'Waiting',
    'Mock location': !last ? 'Not checked' : isMocked ? 'Flagged' : 'Not reported',
  };
  return (
    <Card style={styles.checks}>
      <Text variant="strong">Live device checks</Text>
      <View style={styles.columns}>
        {Object.entries(checks).map(([name, result]) => (
          <View key={name} style={styles.fill}>
            <Text variant="caption" color="mutedText">
              {name}
            </Text>
            <Text variant="label" color={result === 'Flagged' ? 'warning' : 'text'}>
              {result}
            </Text>
          </View>
        ))}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  share: { flexDirection: 'row', justifyContent: 'space-between' },
  title: { padding: 14 },
  checks: { gap: spacing.small },
  columns: { flexDirection: 'row', gap: spacing.small },
});
