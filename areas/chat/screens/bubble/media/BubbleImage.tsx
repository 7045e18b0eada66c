/*
 * Shows a message's photo in a frame, and a waiting sign while there is no picture to show. The
 * address comes from the media hook; load errors are remembered by address, and together they
 * decide what is drawn and whether a press loads the photo or opens the viewer.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { isGoneFromServer } from '@/server/storageDownloads';
import { fitMediaSize } from '../../../media/attachment';
import { storedFileAddress } from '../../../media/mediaSource';
import { useChatScreen } from '../../chatContext';
import { PhotoWait } from '../../PhotoWait';
import { useMedia } from '../../useMediaAddress';
import { Frame } from './Frame';
import { usePictureSize } from './usePictureSize';

/** The phone's own copy of the picture, or the server's where that is gone. */
export function BubbleImage({ message }: { message: ChatMessage }) {
  const { previewMedia } = useChatScreen();
  const [size, setSize] = usePictureSize(message);
  const { address, isLoading, load, ...media } = useMedia(message);
  // A message with a fileKey gets no server address here. When its own copy fails, the source
  // becomes null and the waiting sign appears.
  const remote = message.fileKey ? null : storedFileAddress(message);
  const [brokenUri, setBrokenUri] = useState('');
  const [goneUri, setGoneUri] = useState('');
  const source = address === brokenUri ? remote : address;
  // A picture that nobody encrypted is loaded from the server by its address.
  const isBroken = source !== null && source === brokenUri;
  const isGone = media.isGone || (isBroken && source === goneUri);
  // Clearing the broken address mounts the image again, which starts a new attempt. Where neither
  // way of loading exists, this is undefined and the press opens the viewer.
  const loadAgain = isBroken && !isGone ? () => setBrokenUri('') : load;
  async function noteFailure(): Promise<void> {
    setBrokenUri(source ?? '');
    // Only a failure of the server's address is worth asking the server about.
    if (remote && source === remote && (await isGoneFromServer(remote))) setGoneUri(remote);
  }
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
          onError={() => void noteFailure()}
          style={StyleSheet.absoluteFill}
        />
      )}
      {(isBroken || !source) && (
        <PhotoWait isLoading={isLoading} isBroken={Boolean(loadAgain)} isGone={isGone} />
      )}
    </Frame>
  );
}
