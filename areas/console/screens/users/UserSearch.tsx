/*
 * Searches for users and lets one be selected. The search text, the people found and the selection
 * are in the lookup store of the open page, while the progress of the search comes from its task.
 * Pressing a row selects that person through selectCommandCenterUser, and UserDetail follows the
 * same store. Neither part has to know of the other.
 */
import { useStore } from 'zustand';

import { groupNumber } from '@/base/phoneCountries';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { SearchField } from '@/ui/SearchField';
import { nameOf } from '../../users/userFacts';
import {
  searchCommandCenterUsers,
  searchTasks,
  selectCommandCenterUser,
  userLookup,
} from '../../users/userLookup';
import { Block } from '../pieces/Block';
import { useConsole } from '../useConsole';

export function UserSearch() {
  const page = useConsole();
  const lookup = userLookup(page);
  // As long as found is empty of any list, no card is shown. An empty array is truthy and means
  // that a search found nobody, so the card opens with the empty state; mixing up the two would
  // say "Nobody was found" before anyone searched.
  const { search, found, selected } = useStore(lookup);
  const { isBusy } = useTaskOf(searchTasks(page));
  // Used by both the keyboard's submit key and the button. It passes on the page and not the text,
  // which each keystroke has already put into the store.
  const start = () => void searchCommandCenterUsers(page);
  return (
    <Block title="USERS">
      <SearchField
        placeholder="Name, phone or Orvanta user ID"
        value={search}
        onChangeText={(text) => lookup.setState({ search: text })}
        onSubmitEditing={start}
      />
      <Button
        compact
        kind="quiet"
        label="SEARCH USERS"
        busy={isBusy}
        busyLabel="SEARCHING..."
        onPress={start}
      />
      {found && (
        <Card padded={false}>
          {found.map((user, index) => (
            <ListRow
              key={user.id}
              inset
              chevron
              separator={index > 0}
              title={nameOf(user)}
              color={user.id === selected?.id ? 'accent' : 'text'}
              note={groupNumber(user.phone) || user.id}
              leading={<IconTile icon="person-outline" tint="blue" />}
              onPress={() => selectCommandCenterUser(page, user)}
            />
          ))}
          {!found.length && (
            <EmptyState
              icon="search"
              title="Nobody was found"
              note="Try part of the name or of the phone number."
            />
          )}
        </Card>
      )}
    </Block>
  );
}
