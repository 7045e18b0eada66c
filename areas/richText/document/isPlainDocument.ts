import type { RichNode } from '@/areas/messages/records';
import { fieldsOf } from '@/base/fields';

const isPlainWords = (node: RichNode): boolean => {
  const { type, marks } = fieldsOf(node);
  return type === 'hard_break' || (type === 'text' && !(Array.isArray(marks) && marks.length));
};

/** Whether a document says no more than its plain text: that is quicker to draw and to edit. */
export const isPlainDocument = (document: RichNode | null | undefined): boolean =>
  (document?.content ?? []).every(
    (node) =>
      node.type === 'paragraph' &&
      !fieldsOf(node).attrs &&
      (node.content ?? []).every(isPlainWords),
  );
