import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, radii, useColors } from '@/ui/theme';
import { glass } from './callColors';

type Look = 'plain' | 'glass' | 'off' | 'live' | 'end' | 'quiet' | 'answer' | 'video';

interface CallButtonProps {
  icon: IconName;
  label: string;
  onPress: () => void;
  /**
   * "glass" is for buttons on a video, "off" for a muted microphone or camera, "live" for the
   * selected speaker.
   */
  look?: Look;
  size?: number;
  /** Shows the label below the button; otherwise it is only for screen readers. */
  showsLabel?: boolean;
  disabled?: boolean;
}

const fills: Partial<Record<Look, keyof Colors>> = {
  off: 'danger',
  end: 'danger',
  quiet: 'warning',
  answer: 'success',
  video: 'services',
};

const iconColors: Partial<Record<Look, keyof Colors>> = {
  live: 'accent',
  quiet: 'onAccent',
  answer: 'onAccent',
  video: 'onAccent',
};

/** A round button for calls, which also works on a video. */
export function CallButton({
  icon,
  label,
  onPress,
  look = 'plain',
  size = 52,
  showsLabel = false,
  disabled = false,
}: CallButtonProps) {
  const colors = useColors();
  const fill = fills[look];
  const backgroundColor = fill ? colors[fill] : look === 'glass' ? glass : plainFill;
  return (
    <Touchable
      accessibilityLabel={label}
      disabled={disabled}
      feedback="fade"
      onPress={onPress}
      style={[styles.place, disabled && styles.disabled]}
    >
      <View style={[styles.disc, { width: size, height: size, backgroundColor }]}>
        <Icon
          name={icon}
          size={size > 52 ? 28 : 24}
          color={iconColors[look] ?? 'text'}
          style={look === 'end' && styles.hungUp}
        />
      </View>
      {showsLabel && (
        <Text aria-hidden variant="label" color="softText" maxFontSizeMultiplier={1.3}>
          {label}
        </Text>
      )}
    </Touchable>
  );
}

const plainFill = 'rgba(255,255,255,0.12)';

const styles = StyleSheet.create({
  place: { alignItems: 'center', gap: 8, borderRadius: radii.round },
  disc: { alignItems: 'center', justifyContent: 'center', borderRadius: radii.round },
  disabled: { opacity: 0.5 },
  hungUp: { transform: [{ rotate: '135deg' }] },
});
