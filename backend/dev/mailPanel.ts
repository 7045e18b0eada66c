/*
 * Lists the mails that `MailService` remembers, and finds an attachment by the same id that its
 * row has as `key`.
 */
import type { DevPanel } from '../areas/area';

/** The e-mails that were sent, with what is attached to them. */
export const mailPanel: DevPanel = {
  id: 'mail',
  title: 'E-mails',
  hint: 'What the server sent to people’s mailboxes, the newest first.',
  rows: async ({ mail }) =>
    mail.list().map(({ id, sentAt, to, subject, text, attachment }) => ({
      key: id,
      title: `${subject}, to ${to}`,
      details: `${sentAt.toISOString()} · ${text}`,
      file: attachment?.name,
    })),
  // Gives undefined for an unknown id, a mail without an attachment, or one no longer remembered.
  readFile: async ({ mail }, id) => {
    const attachment = mail.list().find((sent) => sent.id === id)?.attachment;
    return attachment && Buffer.from(attachment.text);
  },
};
