import { useMemo } from 'react';
import { View } from 'react-native';

import { useColors } from '@/ui/theme';
import { normalizeOrvantaRichDocument } from '../../document/document';
import type { OrvantaRichNode } from '../../document/records';
import { hasRenderableOrvantaRichContent } from '../../document/sendCheck';
import type { MediaKey } from '../../pictures/mediaFile';
import { RichBlocks } from './RichBlocks';
import { PictureKeys } from './RichImage';
import { useFonts } from './useFonts';

interface OrvantaRichDocumentRendererProps {
  document: unknown;
  /** The fill of the bubble behind it. */
  background: string;
  maxWidth: number;
  /** What may open the encrypted pictures, the likeliest key first. Keep it the same function. */
  pictureKeys: () => Promise<MediaKey[]>;
}

/** Draws what somebody else has written, with the phone's own texts and views. */
export function OrvantaRichDocumentRenderer({
  document,
  background,
  maxWidth,
  pictureKeys,
}: OrvantaRichDocumentRendererProps) {
  const { text, link } = useColors();
  const nodes = useMemo(() => withoutBlankEnd(document), [document]);
  const fonts = useFonts(nodes);
  return (
    <PictureKeys value={pictureKeys}>
      <View style={{ maxWidth }}>
        <RichBlocks nodes={nodes} surface={{ background, text, link, fonts }} maxWidth={maxWidth} />
      </View>
    </PictureKeys>
  );
}

/** Editors keep an empty line below a table, and people leave some. */
function withoutBlankEnd(document: unknown): OrvantaRichNode[] {
  const { content } = normalizeOrvantaRichDocument(document);
  const isBlank = (node?: OrvantaRichNode) =>
    node && !hasRenderableOrvantaRichContent({ type: 'doc', content: [node] });
  while (isBlank(content.at(-1))) content.pop();
  return content;
}
