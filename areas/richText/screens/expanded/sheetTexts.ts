import type { ExpandedEditor } from './editorTool';

/** What people have typed and chosen in the sheets. It outlives them. */
interface SheetTexts {
  fontQuery: string;
  customHex: string;
  linkDraft: string;
  recentColors: string[];
}

export const newSheetTexts: SheetTexts = {
  fontQuery: '',
  customHex: '#087F8C',
  linkDraft: 'https://',
  recentColors: [],
};

export interface SheetContentProps {
  editor: ExpandedEditor;
  texts: SheetTexts;
  onTextsChange: (texts: SheetTexts) => void;
  onClose: () => void;
}
