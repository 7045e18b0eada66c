import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { fitMediaSize } from '../../../media/attachment';
import { storedFileAddress } from '../../../media/mediaSource';
import { useChatScreen } from '../../chatContext';
import { useMediaAddress } from '../../useMediaAddress';
import { Frame } from './Frame';
import { usePictureSize } from './usePictureSize';

/** The phone's own copy of the picture, or the server's where that is gone. */
export function BubbleImage({ message }: { message: ChatMessage }) {
  const { previewMedia } = useChatScreen();
  const [size, setSize] = usePictureSize(message);
  const local = useMediaAddress(message);
  const remote = message.fileKey ? null : storedFileAddress(message);
  const [brokenUri, setBrokenUri] = useState('');
  const source = local === brokenUri ? remote : local;
  return (
    <Frame
      message={message}
      label="Open photo"
      onPress={() => previewMedia(message)}
      size={fitMediaSize(size?.width, size?.height)}
    >
      <Image
        source={source}
        recyclingKey={message.id}
        contentFit="cover"
        onLoad={({ source: { width, height } }) => setSize({ width, height })}
        onError={() => setBrokenUri(source ?? '')}
        style={StyleSheet.absoluteFill}
      />
    </Frame>
  );
}
