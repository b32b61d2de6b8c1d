import type { GalleryPage } from '../../ui/GalleryPage';
import { queryClient } from '../connection/query';
import { CALL_TYPE } from '../records/rooms';
import { ConferenceInformationModal } from '.';
import { conferenceStatisticsQueries as queries } from './statistics/conferenceStatisticsQueries';

const NAMES = ['Ben Okafor', 'Вера Соколова', 'A very long name '.repeat(6), 'Liam (guest)', '+7 (912) 345-67-89'];
const TYPES = [1, 1, 1, 4, 3];
const created = new Date(2026, 2, 12, 9, 30).getTime();

function fill(participants: number): void {
  const list = Array.from({ length: Math.min(7, participants) }, (_, index) => ({
    ...{ _id: `${index}`, name: NAMES[index % 5] as string, type: TYPES[index % 5] as number },
    avatar: { thumbnail: { nameOnServer: '' } },
    ...{ startedAt: created + index * 61_000, endedAt: index === 2 ? null : created + 3_723_000 },
    duration: index === 2 ? null : 3_723_000 - index * 61_000,
  }));
  const first = { list, page: 1, size: 7, totalCount: participants };
  const { queryKey } = queries.conferenceParticipantsStatisticsInfiniteQuery('meeting');
  queryClient.setQueryData(queryKey, { pages: [first], pageParams: [1] });
  queryClient.setQueryData(queries.conferenceStatisticsQuery('meeting').queryKey, {
    ...{ _id: 'meeting', userInitiate: 'anna', typeUnion: 3, created, ended: created + 3_723_000 },
    ...{ callType: CALL_TYPE.REGULAR, targetId: 'team', duration: 3_723_000, usersCount: 12, roomID: '3-team' },
    ...{ connectedUsersCount: participants, notConnectedUsersCount: 12 - participants },
  });
}

const modal = <ConferenceInformationModal roomId="3-team" conferenceId="meeting" onClose={() => {}} />;

export default {
  scenes: {
    loading: () => modal,
    'nine participants'() {
      fill(9);
      return modal;
    },
    nobody() {
      fill(1);
      return modal;
    },
  },
} satisfies GalleryPage;
