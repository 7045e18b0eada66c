import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { SearchField } from '@/ui/SearchField';
import { nameOf } from '../../users/userFacts';
import {
  searchCommandCenterUsers,
  selectCommandCenterUser,
  userLookup,
} from '../../users/userLookup';
import { Block } from '../pieces/Block';
import { useConsole } from '../useConsole';

export function UserSearch() {
  const page = useConsole();
  const lookup = userLookup(page);
  const { search, isSearching, found, selected } = useStore(lookup);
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
        busy={isSearching}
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
              note={user.phone || user.id}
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
