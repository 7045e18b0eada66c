/*
 * Lets a person register as an individual client or declare professions, once their biography is
 * found complete. One profile object serves the page: its store supplies the registration and the
 * message, its tasks say whether work is running, and the buttons for refreshing and registering
 * call back into it. The page itself keeps only the professions being edited, as a draft. Which
 * cards and buttons show follows from the registration and from whether that draft exists.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useStore } from 'zustand';

import { areProfessions } from '@/contract/kelbo/professionalProfile';
import { useMainApp } from '@/navigation/feature/MainApp';
import { useDraft } from '@/store/useDraft';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { PanelCard, PanelInput } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { openProfessionalProfile, professionsIn } from '../professionalProfile';

/**
 * Looked up by `mirelStatus` when it is anything but `complete`. A status without an entry leaves
 * the sentence empty, while the hint and the settings button below it still show.
 */
const sentences: Record<string, string> = {
  incomplete: 'Complete and approve your Mirel biography to register for C&R.',
  stale:
    'Some facts in your Mirel biography have changed. Review and approve an updated biography.',
  revoked:
    'Your previous Mirel approval is no longer active. Review and approve your current biography.',
};

/** How the person is registered for Clients & Relations, which needs an approved biography. */
export function KelboProfessionalProfile() {
  const mainApp = useMainApp();
  // Without a user id the page asks the person to sign in and leaves out the refresh button.
  const { userId } = useDesk().workspace.kelbo;
  // Made in the state's initializer, so that each render uses the same object and with it the same
  // store and tasks. Calling `openProfessionalProfile` directly in the body would make another one
  // per render and run the effect below again each time.
  const [profile] = useState(() => openProfessionalProfile(userId));
  // Whatever `open` returns becomes the effect's cleanup, which React runs when the page unmounts.
  useEffect(() => profile.open(), [profile]);
  // `registration` can be missing, which is why it is read with `?.` below. Until it is there,
  // neither a status nor the two registration cards are shown.
  const { registration, message } = useStore(profile.store);
  // One profession a line, while they are being edited.
  const [text, setText, dropText] = useDraft<string | null>('kelbo-professions', null);
  // While a task runs, the spinner shows and the buttons on this page are disabled, so a second
  // request can't be started from here.
  const { isBusy } = useTaskOf(profile.tasks);
  const isComplete = registration?.mirelStatus === 'complete';
  // The date itself isn't shown; having one is what counts. Somebody already registered keeps the
  // client card even if the biography is no longer complete, but the button to register needs a
  // complete one and no date.
  const isClient = Boolean(registration?.individualRegisteredAt);
  // Editing starts from these names joined by line breaks, so ['Nurse', 'Tutor'] becomes two
  // lines, and `professionsIn` turns the text back into a list for both the check and the save. A
  // `text` of null means the editor is closed. An empty text is an open editor, as for somebody
  // without professions yet, so test for null and not for falsiness.
  const professions = registration?.professions ?? [];
  return (
    <>
      <PanelCard>
        <Text variant="heading">Professional Profile</Text>
        <Text color="softText">
          Use your existing Orvanta ID to register for Clientele & Relations.
        </Text>
        {!userId && <Text>Sign in to Orvanta OS to check your Mirel status.</Text>}
        {isBusy && (
          <View accessible accessibilityLabel="Checking or saving C&R profile">
            <Spinner />
          </View>
        )}
        {isComplete && <Text variant="strong">Mirel completed</Text>}
        {registration && !isComplete && (
          <>
            <Text>{sentences[registration.mirelStatus] ?? ''}</Text>
            <Text variant="note" color="mutedText">
              In Orvanta Settings, open Mirel — Professional Biography.
            </Text>
            <Button
              compact
              kind="outlined"
              label="Open Orvanta Settings"
              disabled={isBusy}
              onPress={() => mainApp.open('settings')}
            />
          </>
        )}
        <StepMessage message={message} />
        {userId !== '' && (
          <Button
            compact
            kind="outlined"
            label="Refresh Mirel status"
            disabled={isBusy}
            onPress={profile.refresh}
          />
        )}
      </PanelCard>
      {(isComplete || isClient) && (
        <PanelCard>
          <Text variant="strong">Individual Client</Text>
          <Text variant="note" color="mutedText">
            {isClient
              ? 'Individual Client registration on record.'
              : 'Register as an individual without professional credentials.'}
          </Text>
          {isComplete && !isClient && (
            <Button
              compact
              label="Register as Individual Client"
              disabled={isBusy}
              onPress={() => profile.register()}
            />
          )}
        </PanelCard>
      )}
      {(isComplete || professions.length > 0) && (
        <PanelCard>
          <Text variant="strong">Professional</Text>
          <Text variant="note" color="mutedText">
            Declare your professions. Verified Professional status requires a separate review.
          </Text>
          {registration?.professionalDeclaredAt && (
            <>
              <Text variant="strong">Declared professional</Text>
              {professions.map((name) => (
                <Text key={name} color="accent">
                  {name}
                </Text>
              ))}
            </>
          )}
          {isComplete && text !== null && (
            <>
              <Text variant="note" color="mutedText">
                Enter 1 to 20 distinct professions, one per line. Each can be up to 100 characters.
              </Text>
              <PanelInput
                multiline
                placeholder="Professions"
                maxLength={2050}
                value={text}
                onChange={setText}
              />
              <Button
                compact
                label="Save professions"
                disabled={isBusy || !areProfessions(professionsIn(text))}
                onPress={() => profile.register(professionsIn(text), dropText)}
              />
              <Button compact kind="outlined" label="Cancel" disabled={isBusy} onPress={dropText} />
            </>
          )}
          {isComplete && text === null && (
            <Button
              compact
              kind={professions.length > 0 ? 'outlined' : 'filled'}
              label={professions.length > 0 ? 'Edit professions' : 'Register as Professional'}
              disabled={isBusy}
              onPress={() => setText(professions.join('\n'))}
            />
          )}
        </PanelCard>
      )}
    </>
  );
}
