/*
 * Joins a React component to an editor page that runs inside a PageFrame. Messages from the page
 * enter through `bridge.receive`, and messages to it leave through `frame.current.post`; the
 * bridge between them is made once and gets the current props after each render. The page's HTML
 * is loaded on mount, and until it arrives the box stays empty. A parent steers the editor through
 * the ref, which exposes the bridge's handle, and hears from it through the callbacks.
 */
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { PageFrame } from '@/platform/page/PageFrame';
import type { PageFrameHandle } from '@/platform/page/PageFrame.types';
import { useColors } from '@/ui/theme';
import type { OrvantaRichDocument } from '../../document/records';
import { createEditorBridge, type RichComposerHandle } from '../../editor/editorBridge';
import { loadEditorPage } from '../../editor/editorPage';
import type { RichEditorSelectionState } from '../../editor/messages';
import { showPictures } from '../../editor/showPictures';
import type { MediaKey } from '../../pictures/mediaFile';

interface OrvantaRichDocumentComposerProps {
  ref?: Ref<RichComposerHandle>;
  /** What is shown at first, and anew whenever `documentKey` changes. */
  document: OrvantaRichDocument;
  documentKey?: number;
  placeholder?: string;
  /** Expanded, it is a light page that fills its place; else it grows with its lines. */
  mode?: 'compact' | 'expanded';
  minHeight?: number;
  maxHeight?: number;
  style?: StyleProp<ViewStyle>;
  /** What may open the encrypted pictures that the document knows only by their address. */
  pictureKeys?: () => Promise<MediaKey[]>;
  onDocumentChange: (document: OrvantaRichDocument, plainText: string) => void;
  onSelectionChange?: (state: RichEditorSelectionState) => void;
  onClipboardImage?: (dataUri: string, mimeType: string) => void;
  onReady?: () => void;
  onFailure?: (reason: string) => void;
}

/** The editor for rich text. It lives in a page of its own, which is loaded when it first shows. */
export function OrvantaRichDocumentComposer({
  ref,
  document,
  documentKey,
  placeholder = 'Message…',
  mode = 'compact',
  minHeight = 42,
  maxHeight = 168,
  style,
  pictureKeys = noKeys,
  ...callbacks
}: OrvantaRichDocumentComposerProps) {
  const { text, mutedText, accent } = useColors();
  // The function is handed over uncalled, so React makes the bridge on the first render and keeps
  // that one for as long as the component is mounted.
  const [bridge] = useState(createEditorBridge);
  const frame = useRef<PageFrameHandle>(null);
  const [html, setHtml] = useState<string>();
  const [height, setHeight] = useState(minHeight);
  const isExpanded = mode === 'expanded';

  // Without a dependency list this runs after each render, so the bridge works with the newest
  // callbacks and document. It has to stay above the other effects: they run in order, and those
  // below already call the bridge.
  useEffect(() => {
    bridge.connect({
      post: (message) => frame.current?.post(message),
      document,
      look: { isExpanded, colors: { text, mutedText, accent } },
      placeholder,
      onContentShown: (shown) => void showPictures(shown, pictureKeys, bridge.handle.command),
      onHeightChange: (wished) => setHeight(wished),
      ...callbacks,
    });
  });
  // The spread comes first, so this `focus` replaces the bridge's own. The frame takes focus
  // before the editor within it does.
  useImperativeHandle(
    ref,
    () => ({
      ...bridge.handle,
      focus() {
        frame.current?.focus();
        bridge.handle.focus();
      },
    }),
    [bridge],
  );

  // Reads the callbacks of the latest render, which lets the loading effect keep an empty
  // dependency list and run once per mount.
  const fail = useEffectEvent((reason: string) => callbacks.onFailure?.(reason));
  useEffect(() => {
    loadEditorPage().then(setHtml, () => fail('Rich editor failed to load'));
  }, []);
  const showAnew = useEffectEvent(() => bridge.replaceDocument(document));
  // Runs on mount and for each new key; a new `document` under the same key does not trigger it.
  // `void` keeps the effect from returning a value, which React would take for a cleanup.
  useEffect(() => void showAnew(), [documentKey]);
  useEffect(() => {
    bridge.adjust('setLook', { colors: { text, mutedText, accent } });
  }, [bridge, text, mutedText, accent]);
  useEffect(() => bridge.adjust('setPlaceholder', { placeholder }), [bridge, placeholder]);

  // The wished height is stored as it comes and limited here. With the defaults 42 and 168, a wish
  // of 30 gives 42, 100 stays 100 and 300 gives 168. The expanded mode ignores it.
  const size = { height: Math.min(Math.max(height, minHeight), maxHeight) };
  return (
    <View style={[isExpanded ? styles.page : [styles.field, size], style]}>
      {html && (
        <PageFrame
          ref={frame}
          html={html}
          label="Rich text editor"
          onMessage={bridge.receive}
          onFailure={(reason) => callbacks.onFailure?.(reason)}
          style={styles.fill}
        />
      )}
    </View>
  );
}

const noKeys = async () => [];

const styles = StyleSheet.create({
  field: { width: '100%' },
  page: { flex: 1, backgroundColor: '#F8FAFC' },
  fill: { flex: 1 },
});
