import type { Fields } from '@/base/fields';
import { filled, given, mapFields, type RecordOf } from '../mapping/choices';

/** What a partner gets to see of the order that it works on, as it was when it was shared. */
const measurement = {
  label: filled('label', 'name', 'field', 'key').or('Measurement'),
  value: given('value', 'measurement', 'size').text(),
  unit: filled('unit').text(),
};

export const sharedMeasurementOf = (row: Fields) => mapFields(measurement, row);

const attachment = {
  type: filled('attachment_type', 'attachmentType').text(),
  name: filled('original_name').text(),
  url: filled('url').text(),
};

export type SharedAttachment = RecordOf<typeof attachment>;

export const sharedAttachmentOf = (row: Fields): SharedAttachment => mapFields(attachment, row);
