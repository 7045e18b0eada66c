/*
 * Shows the accents of a chat as a sheet of round swatches, one radio button each. The chosen id
 * is read from the chat's own state, so the mark follows that state and no copy is kept here. A
 * press closes the sheet and then passes the id to selectChatAccent, together with the chat from
 * the screen context.
 */
import { StyleSheet, View } from 'react-native';

import { Radio, RadioGroup } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { type ChatAccentId, chatAccentThemes, selectChatAccent } from '../..';
import { useChat, useChatScreen } from '../chatContext';

interface AccentPickerProps {
  isOpen: boolean;
  onClose: () => void;
}

/**
 * Built once when the module loads, because the themes are the same for each chat. The cast is
 * needed since Object.entries types its keys as plain strings.
 */
const themes = Object.entries(chatAccentThemes).map(([id, theme]) => ({
  id: id as ChatAccentId,
  ...theme,
}));

export function AccentPicker({ isOpen, onClose }: AccentPickerProps) {
  const { chat } = useChatScreen();
  const chosen = useChat((state) => state.chatAccentId);
  return (
    <Sheet visible={isOpen} title="Chat accent" onClose={onClose}>
      <Text variant="note" color="mutedText">
        The Orvanta background stays unchanged. Accent changes only highlights and your outgoing
        messages.
      </Text>
      <RadioGroup style={styles.themes}>
        {themes.map(({ id, label, accent, outgoing }) => {
          const isChosen = id === chosen;
          return (
            <Radio
              key={id}
              isChosen={isChosen}
              accessibilityLabel={label}
              onPress={() => {
                // The sheet closes at once and does not wait for the promise of selectChatAccent
                // to settle.
                onClose();
                void selectChatAccent(chat, id);
              }}
              style={styles.theme}
            >
              <View
                style={[
                  styles.swatch,
                  { backgroundColor: outgoing },
                  isChosen && { borderColor: accent },
                ]}
              >
                {isChosen && <Icon name="checkmark" size={20} style={styles.check} />}
                <View style={[styles.dot, { backgroundColor: accent }]} />
              </View>
              <Text
                variant="caption"
                color="softText"
                maxFontSizeMultiplier={1.2}
                style={[styles.label, isChosen && { color: accent }]}
              >
                {label}
              </Text>
            </Radio>
          );
        })}
      </RadioGroup>
    </Sheet>
  );
}

/**
 * A theme takes a fifth of the line, so five stand side by side and a sixth wraps. The swatch
 * border is 2 wide even while transparent, so choosing one only recolours it and shifts nothing.
 */
const styles = StyleSheet.create({
  themes: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -spacing.small },
  theme: {
    width: '20%',
    alignItems: 'center',
    gap: 6,
    paddingVertical: spacing.small,
    paddingHorizontal: 2,
  },
  swatch: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: 'transparent',
    borderRadius: 24,
  },
  check: { color: '#FFFFFF' },
  label: { textAlign: 'center' },
  dot: { position: 'absolute', right: 2, bottom: 2, width: 12, height: 12, borderRadius: 6 },
});
