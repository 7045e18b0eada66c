/*
 * Searches the real catalogue and checks which modules are found and in what order, also for
 * empty, untidy and unmatched queries.
 */
import { searchModules } from './moduleSearch';
import { ORVANTA_SERVICE_MODULES } from './serviceModules';

test.each([
  ['', ['brovik-manager', 'kelbo']],
  ['  Business ', ['kelbo', 'brovik-manager']],
  ['man', ['brovik-manager', 'kelbo']],
  [' BROVIK   Manager', ['brovik-manager']],
  ['xyz', []],
])('%j finds %j', (query, ids) => {
  expect(searchModules(ORVANTA_SERVICE_MODULES, query).map(({ id }) => id)).toEqual(ids);
});
