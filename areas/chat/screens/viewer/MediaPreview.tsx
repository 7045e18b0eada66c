import { useEffect, useEffectEvent } from 'react';

import type { ChatMessage } from '@/areas/messages/records';
import { lazyPage } from '@/navigation/lazyPage';
import { useAppStore } from '@/store/appStore';
import { mediaTypeOf } from '../../media/attachment';
import { useChatScreen } from '../chatContext';

const loadViewer = async () => (await import('./OrvantaMediaViewer')).OrvantaMediaViewer;
const OrvantaMediaViewer = lazyPage(loadViewer);

interface MediaPreviewProps {
  /** Missing while nothing is viewed. */
  media?: ChatMessage;
  /** What else can be viewed; otherwise the messages of the list, oldest first. */
  items?: readonly ChatMessage[];
  onClose: () => void;
}

/** The viewer among all photos, videos and sounds of the open chat. A call closes it. */
export function MediaPreview({ media, items: given, onClose }: MediaPreviewProps) {
  const { chat } = useChatScreen();
  const isCalled = useAppStore((state) => state.callBusy || state.incomingCall !== null);
  const close = useEffectEvent(onClose);
  useEffect(() => {
    // Before it's needed, so that a photo opens at once, also without a connection. A failure shows
    // when somebody opens one.
    loadViewer().catch(() => undefined);
  }, []);
  useEffect(() => {
    if (isCalled) close();
  }, [isCalled]);
  if (!media) return null;
  const items = (given ?? chat.store.getState().visibleMessages).filter((message) => {
    const type = mediaTypeOf(message);
    return type !== null && type !== 'file' && !message.deleted;
  });
  return <OrvantaMediaViewer key={media.id} media={media} items={items} onClose={onClose} />;
}
