/*
 * Shows one of the app's own pages in a sandboxed iframe and exchanges texts with it. The handle's
 * post sends them into the frame, and a listener on the window passes the frame's answers to
 * onMessage.
 */
import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';

import type { PageFrameProps } from './PageFrame.types';

/** The page has an origin of its own, without access to the app's storage and session. */
export function PageFrame({ ref, html, label, onMessage, style }: PageFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  useImperativeHandle(ref, () => ({
    // The sandbox gives the page an opaque origin, which no address could name as the target,
    // hence "*".
    post: (text) => frame.current?.contentWindow?.postMessage(text, '*'),
    focus: () => frame.current?.focus(),
  }));
  // An effect event sees the latest onMessage, although the listener is added only once.
  const receive = useEffectEvent(({ source, data }: MessageEvent<unknown>) => {
    // The window also gets messages from other frames and scripts, so the source has to match.
    if (source === frame.current?.contentWindow && typeof data === 'string') onMessage(data);
  });
  useEffect(() => {
    const listener = (event: MessageEvent<unknown>) => receive(event);
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);
  return (
    <View style={style}>
      <iframe
        ref={frame}
        title={label}
        srcDoc={html}
        sandbox="allow-scripts"
        style={{ width: '100%', height: '100%', border: 0, colorScheme: 'normal' }}
      />
    </View>
  );
}
