import { useEffect, useEffectEvent } from 'react';

import type { ChatMessage } from '@/areas/messages/records';
import { useAppStore } from '@/store/appStore';
import { mediaTypeOf } from '../../media/attachment';
import { useChatScreen } from '../chatContext';
import { OrvantaMediaViewer } from './OrvantaMediaViewer';

interface MediaPreviewProps {
  /** Null while nothing is viewed. */
  media: ChatMessage | null;
  onClose: () => void;
}

/** The viewer among all photos, videos and sounds of the open chat. A call closes it. */
export function MediaPreview({ media, onClose }: MediaPreviewProps) {
  const { chat } = useChatScreen();
  const isCalled = useAppStore((state) => state.callBusy || state.incomingCall !== null);
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (isCalled) close();
  }, [isCalled]);
  if (!media) return null;
  const items = chat.store.getState().messages.filter((message) => {
    const type = mediaTypeOf(message);
    return type !== null && type !== 'file' && !message.deleted;
  });
  return <OrvantaMediaViewer key={media.id} media={media} items={items} onClose={onClose} />;
}
