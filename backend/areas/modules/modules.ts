/*
 * Lets a developer choose how the delivery of a feature module goes wrong, and tells whoever asks
 * over HTTP. The panel's actions write the choice into a shared map by feature key, and the route
 * reads it from there. A restart forgets the choices.
 */
import type { Area, DevPanel } from '../area';

/** What can go wrong when Google Play delivers a module. */
const troubles = {
  installation: { label: 'Fail installations', details: 'Installations fail.' },
  opening: { label: 'Damage it', details: 'It can be installed, but not opened.' },
  outdated: { label: 'Wait for an update', details: 'What is installed needs a newer app.' },
};

type Trouble = keyof typeof troubles;

const titles: Record<string, string> = { brovikmanager: 'Brovik Manager', kelbo: 'Kelbo' };

/** Kept in memory only. */
const troubleOf = new Map<string, Trouble>();

/**
 * Builds the action for one trouble. A feature has at most one, so choosing "opening" after
 * "installation" replaces it.
 */
const cause = (trouble: Trouble) => async (_backend: unknown, feature: string) => {
  troubleOf.set(feature, trouble);
};

const panel: DevPanel = {
  id: 'modules',
  title: 'Modules',
  hint: 'Decide what happens when phones install and open them from the Services tab.',
  rows: async () =>
    Object.entries(titles).map(([key, title]) => {
      const trouble = troubleOf.get(key);
      const offered = Object.entries(troubles).map(([name, { label }]) => [name, label]);
      return {
        key,
        title,
        details: trouble ? troubles[trouble].details : 'All goes well.',
        actions: { ...Object.fromEntries(offered), mend: 'Let all go well' },
      };
    }),
  actions: {
    installation: cause('installation'),
    opening: cause('opening'),
    outdated: cause('outdated'),
    // Having no entry is what "all goes well" means, so mending deletes it and the route answers
    // null again.
    mend: async (_backend, feature) => {
      troubleOf.delete(feature);
    },
  },
};

export const modules: Area = {
  panels: [panel],
  addRoutes: (router) => {
    // Google Play needs no session.
    router.get('/feature-delivery/:feature', (context) =>
      context.json({ trouble: troubleOf.get(context.req.param('feature')) ?? null }),
    );
  },
};
