import { useMemo } from 'react';
import { View } from 'react-native';

import { useColors } from '@/ui/theme';
import { normalizeOrvantaRichDocument } from '../../document/document';
import type { MediaKey } from '../../pictures/mediaFile';
import { RichBlocks } from './RichBlocks';
import { PictureKeys } from './RichImage';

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
  const { content } = useMemo(() => normalizeOrvantaRichDocument(document), [document]);
  return (
    <PictureKeys value={pictureKeys}>
      <View style={{ maxWidth }}>
        <RichBlocks nodes={content} surface={{ background, text, link }} maxWidth={maxWidth} />
      </View>
    </PictureKeys>
  );
}
