/*
 * Lists the files of all cloud accounts in the development panel, and reads the one that is
 * opened.
 */
import type { DevPanel } from '../../areas/area';
import { serviceRole } from '../../hosted/database';
import { cloudBucket } from './cloudFiles';

/** People can also open their cloud without Orvanta, and take their files from there. */
export const cloudPanel: DevPanel = {
  id: 'clouds',
  title: 'Clouds',
  hint: 'What people’s accounts at Google and Microsoft hold, whose place this machine takes.',
  rows: async ({ files }) =>
    (await files.list(serviceRole, cloudBucket, '')).map(({ name, metadata, updated_at }) => {
      // The name is `cloud/email/title`, as `CloudFiles` saves it. A change of that form has to be
      // made in both places.
      const [cloud = '', email = '', title] = name.split('/');
      return {
        key: name,
        title: `${email} at ${cloud === 'google' ? 'Google' : 'Microsoft'}`,
        details: `${metadata.size} bytes, from ${updated_at}`,
        file: title,
      };
    }),
  // Gets the row's key, which is the file's full name.
  readFile: async ({ files }, name) =>
    files.read(await files.findForAnyone({ bucket: cloudBucket, name })),
};
