/*
 * Shows the privacy notices one after another, at the position kept in the journey's store, and
 * hands each agreement to acceptConsent. The page never moves the position itself; it renders
 * again when the store's position changes. The button shows as busy while the journey's tasks are.
 */
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { notices } from '@/contract/verification/notices';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import type { Journey } from '../../journey/journey';
import { acceptConsent } from '../../journey/steps';
import { Notice, Step } from '../pieces';
import { JourneyPage } from './JourneyPage';

export function ConsentPage({ journey }: { journey: Journey }) {
  const consentIndex = useStore(journey.store, (state) => state.consentIndex);
  const { isBusy } = useTaskOf(journey.tasks);
  // The position counts from 0 and the heading from 1, so position 0 reads "PRIVACY 1 OF" the
  // number of notices. Past the last notice this is undefined, and only the general notice and the
  // buttons remain.
  const notice = notices[consentIndex];
  return (
    <JourneyPage
      journey={journey}
      actions={
        <>
          <Button
            label="I understand and agree"
            trailingIcon="arrow-forward"
            busy={isBusy}
            onPress={() => acceptConsent(journey)}
          />
          <Text variant="caption" color="mutedText" style={styles.centred}>
            You may leave now without accepting. Verification will not continue.
          </Text>
        </>
      }
    >
      {notice && (
        <Step
          n={`PRIVACY ${consentIndex + 1} OF ${notices.length}`}
          title={notice.title}
          body={notice.text}
        />
      )}
      <Notice text="Evidence is private. Other Orvanta users receive only approved badges, never your identity files, face image, address or GPS samples." />
    </JourneyPage>
  );
}

const styles = StyleSheet.create({ centred: { textAlign: 'center' } });
