import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { fitMediaSize } from '../../../media/attachment';
import { storedFileAddress } from '../../../media/mediaSource';
import { useChatScreen } from '../../chatContext';
import { useMedia } from '../../useMediaAddress';
import { Frame } from './Frame';
import { usePictureSize } from './usePictureSize';

/** The phone's own copy of the picture, or the server's where that is gone. */
export function BubbleImage({ message }: { message: ChatMessage }) {
  const { previewMedia } = useChatScreen();
  const [size, setSize] = usePictureSize(message);
  const { address, isLoading, load } = useMedia(message);
  const remote = message.fileKey ? null : storedFileAddress(message);
  const [brokenUri, setBrokenUri] = useState('');
  const source = address === brokenUri ? remote : address;
  // A picture that nobody encrypted is loaded from the server by its address.
  const isBroken = source !== null && source === brokenUri;
  const loadAgain = isBroken ? () => setBrokenUri('') : load;
  return (
    <Frame
      message={message}
      label={loadAgain ? 'Load photo' : 'Open photo'}
      onPress={loadAgain ?? (() => previewMedia(message))}
      size={fitMediaSize(size?.width, size?.height)}
    >
      {!isBroken && (
        <Image
          source={source}
          recyclingKey={message.id}
          contentFit="cover"
          onLoad={({ source: { width, height } }) => setSize({ width, height })}
          onError={() => setBrokenUri(source ?? '')}
          style={StyleSheet.absoluteFill}
        />
      )}
      {(isLoading || loadAgain) && (
        <View style={styles.state}>
          {loadAgain ? (
            <>
              <Icon name="image-outline" color="bubbleNote" />
              <Text variant="caption" color="bubbleNote">
                Tap to load
              </Text>
            </>
          ) : (
            <Spinner />
          )}
        </View>
      )}
    </Frame>
  );
}

const styles = StyleSheet.create({
  state: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.tiny,
    pointerEvents: 'none',
  },
});
