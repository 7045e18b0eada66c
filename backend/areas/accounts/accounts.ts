/*
 * Reports the state of the caller's session and serves the privacy policy page, and adds the
 * area's SQL file and development panel.
 */
import { join } from 'node:path';

import type { Area } from '../area';
import { accountsPanel } from './accountsPanel';
import { privacyPolicyPage } from './privacyPolicy';
import { readSession } from './session';

export const accounts: Area = {
  name: 'accounts',
  sqlFiles: [join(__dirname, 'accounts.sql')],

  addRoutes(router, { database }) {
    router.get('/auth/iam/status', async (context) => {
      const session = await readSession(database, context.req.header('authorization'));
      // Both renewal fields are constants, so a client is never told here to renew its session.
      return context.json({
        ok: true,
        sessionId: session.id,
        expiresAt: session.expiresAt,
        renewalDue: false,
        renewalEnabled: false,
      });
    });

    router.get('/push/privacy-policy', (context) => context.html(privacyPolicyPage));
  },

  panels: [accountsPanel],
};
