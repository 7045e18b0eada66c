/*
 * Shows the evidence step and owns the documents object that everything on it works with. The
 * object is created and loaded on mount; until its progress exists, a status with a retry stands
 * in for the evidence. The footer's button registers the documents and, if that succeeds, moves on
 * to the locations.
 */
import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { RecordStatus } from '@/ui/RecordStatus';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { spacing } from '@/ui/theme';
import { createDocuments, describeDocuments, loadDocuments, loading } from '../documents/documents';
import { register } from '../documents/steps';
import { Evidence } from './documents/Evidence';
import { leaveVerification } from './leaveVerification';
import { Actions } from './pieces';

export function HumanVerificationDocumentsScreen() {
  // The function itself is passed, not its result, so React calls it on the first render alone and
  // later renders keep the same store.
  const [documents] = useState(createDocuments);
  const state = useStore(documents.store);
  // An effect may return only a cleanup function or nothing, so void drops the promise.
  useEffect(() => void loadDocuments(documents), [documents]);
  const { busy } = useStore(documents.tasks.store);
  const { problem } = useTaskOf(documents.tasks);
  const { problem: loadProblem } = useTaskOf(documents.tasks, loading);
  // The button ignores a false canGoOn while register is running, so it then shows as busy and not
  // as disabled.
  const { canGoOn } = describeDocuments(state, busy);

  async function goOn() {
    // A false result leaves the person here, with the problem in the footer. After replace, Back
    // doesn't return to this screen.
    if (await register(documents)) router.replace('/human-verification-location');
  }

  return (
    <Screen
      header={<ScreenHeader title="Government Evidence" onBack={leaveVerification} />}
      footer={
        <Actions error={problem}>
          <Button
            label="Review locations and corrections"
            trailingIcon="arrow-forward"
            busy={busy.includes('register')}
            disabled={!canGoOn && !busy.includes('register')}
            onPress={goOn}
          />
        </Actions>
      }
      style={styles.page}
    >
      {state.progress === undefined ? (
        <RecordStatus problem={loadProblem} onRetry={() => void loadDocuments(documents)} />
      ) : (
        <Evidence documents={documents} />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { paddingTop: spacing.gutter } });
