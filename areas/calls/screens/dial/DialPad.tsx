/*
 * Lets people enter a phone number and start an audio or video call with the person it belongs to.
 * The parent holds the number, and edits go up as functions of the former text, so they need not
 * rely on the number last rendered. A call first looks up the person within a task, whose busy
 * state disables both call buttons. The measured height chooses between the full and the flat
 * layout.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { PlainFailure } from '@/base/failure';
import { vibrate } from '@/platform/touch/vibration';
import { useTask } from '@/store/useTask';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { sizes, spacing } from '@/ui/theme';
import { callPerson } from '../../callPerson';
import { findByNumber } from '../../dialPad/dialledNumber';
import { playDTMF } from '../../dialPad/keyTones';
import type { RecentSession } from '../../recent/recentSession';
import { CallButton } from '../CallButton';
import { DialKeys } from './DialKeys';

interface DialPadProps {
  session: RecentSession;
  dialled: string;
  onDial: (change: (dialled: string) => string) => void;
}

/** A whole number shows, with a large font too. */
function variantFor(dialled: string): 'heading' | 'title' | 'display' {
  // Up to 8 characters use 'display', 9 to 11 use 'title', and 12 or more use 'heading'. An empty
  // number takes 'heading' as well, because the longer placeholder shows instead.
  if (!dialled || dialled.length > 11) return 'heading';
  return dialled.length > 8 ? 'title' : 'display';
}

/** In points. On lower screens, people would have to scroll to the buttons that call. */
const fullHeight = 530;

/** Calls people by their phone number. */
export function DialPad({ session, dialled, onDial }: DialPadProps) {
  // Starts at the limit itself, so the first render uses the full layout until onLayout brings the
  // real height. From then on 530 is still full and 529 is flat.
  const [height, setHeight] = useState(fullHeight);
  const isFlat = height < fullHeight;
  const search = useTask('Unable to resolve this number for Orvanta calling.', {
    alertTitle: 'Call unavailable',
  });
  const add = (key: string) => onDial((before) => before + key);

  // Fixes the kind of call at render and returns the handler that runs on a press.
  const call = (isVideo: boolean) => () =>
    search.run(async () => {
      // Reads the contacts at the moment of the press, without subscribing, so changed contacts do
      // not render the pad again.
      const person = await findByNumber(session.owner, dialled, session.store.getState().contacts);
      // Throwing ends the task here, so no call starts without a person.
      if (!person) throw new PlainFailure('No Orvanta user was found for this phone number.');
      // Not awaited: the task covers the search for the person and does not last as long as the
      // call.
      void callPerson(person, isVideo);
    });

  // A number of spaces alone counts as empty. While a search runs, neither button can start a
  // second one.
  const isDisabled = dialled.trim() === '' || search.isBusy;
  return (
    <ScrollView
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      contentContainerStyle={[styles.pad, isFlat && styles.flatPad]}
    >
      <View style={styles.display}>
        <Text
          variant={variantFor(dialled)}
          color={dialled ? 'text' : 'mutedText'}
          numberOfLines={1}
          maxFontSizeMultiplier={1.3}
          adjustsFontSizeToFit
          // The last digits stay visible while somebody types.
          ellipsizeMode="head"
          accessibilityRole="none"
          accessibilityLiveRegion="polite"
          style={styles.number}
        >
          {dialled || 'Enter number'}
        </Text>
        {!dialled.startsWith('+') && (
          <IconButton
            icon="add"
            label="Plus, for a number with its country"
            onPress={() => onDial((before) => `+${before}`)}
            style={styles.plus}
          />
        )}
        {dialled !== '' && (
          <IconButton
            icon="backspace-outline"
            label="Delete the last digit"
            onPress={() => onDial((before) => before.slice(0, -1))}
            onLongPress={() => onDial(() => '')}
            style={styles.delete}
          />
        )}
      </View>
      <DialKeys
        isFlat={isFlat}
        onPress={(key) => {
          void playDTMF(key);
          add(key);
        }}
        onLongPressZero={() => {
          // The plus goes to the end of the number, while the button beside the display puts it in
          // front: '49' becomes '49+' here and '+49' there.
          vibrate([0, 50]);
          add('+');
        }}
      />
      <View style={styles.calls}>
        <CallButton
          icon="call"
          look="answer"
          label="Audio call"
          showsLabel
          size={isFlat ? undefined : sizes.callButton}
          disabled={isDisabled}
          onPress={call(false)}
        />
        <CallButton
          icon="videocam"
          look="video"
          label="Video call"
          showsLabel
          size={isFlat ? undefined : sizes.callButton}
          disabled={isDisabled}
          onPress={call(true)}
        />
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  pad: {
    flexGrow: 1,
    justifyContent: 'center',
    gap: spacing.gutter,
    padding: spacing.gutter,
  },
  flatPad: { gap: spacing.snug, paddingVertical: spacing.small },
  display: { minHeight: 48, justifyContent: 'center' },
  number: { paddingHorizontal: 48, textAlign: 'center', letterSpacing: 1 },
  plus: { position: 'absolute', left: 0 },
  delete: { position: 'absolute', right: 0 },
  calls: { flexDirection: 'row', justifyContent: 'center', gap: spacing.huge },
});
