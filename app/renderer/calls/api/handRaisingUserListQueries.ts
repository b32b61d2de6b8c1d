/*
 * Loads the raised hands of a conference page by page for an infinite query. Each fetch cleans and
 * checks its parameters, calls the API with the query's abort signal, and flattens the avatars
 * before the page is cached.
 */
import { infiniteQueryOptions } from '@tanstack/react-query';
import { requestContract } from '../../connection/http';
import { cleanupQueryParams, getNextPageParamDefault } from '../../connection/query';
import { conferenceApi } from './conferenceApi';
import {
  type ConferenceParticipantHandRaisingDto,
  ConferenceParticipantsHandRaisingParamsDtoSchema,
} from './handRaisingSchemas';

/**
 * With 45 raised hands the pages hold 20, 20 and 5.
 */
export const HAND_RAISING_PARTICIPANTS_PAGE_SIZE = 20;

/** `avatar` is the thumbnail's name on the server. */
export type RaisedHand = Omit<ConferenceParticipantHandRaisingDto, 'avatar'> & { avatar: string };

export interface HandRaisingPage {
  page: number;
  size: number;
  totalCount: number;
  users: RaisedHand[];
}

export function transformParticipantDtoToHandRaisingParticipant(
  participant: ConferenceParticipantHandRaisingDto,
): RaisedHand {
  // Makes a new object and leaves the checked answer untouched; just the avatar changes, from an
  // object to a name.
  return { ...participant, avatar: participant.avatar.thumbnail.nameOnServer };
}

const baseKey = 'hand-raising';

export const handRaisingUserListQueries = {
  baseKey,

  /** Without a text and ids it is the conference's default list, which socket events keep current. */
  getHandRaising: (conferenceId: string, keyword?: string, ids?: string) =>
    infiniteQueryOptions({
      queryKey: [baseKey, conferenceId, keyword, ids],
      queryFn: async ({ pageParam: page, signal }): Promise<HandRaisingPage> => {
        const wish = cleanupQueryParams({ size: HAND_RAISING_PARTICIPANTS_PAGE_SIZE, page, keyword, ids });
        // Checked before anything is sent, so parameters that break the contract don't depend on
        // the server to be noticed.
        const params = requestContract(ConferenceParticipantsHandRaisingParamsDtoSchema, wish);
        const { data } = await conferenceApi.conferenceHandRaisingQuery(conferenceId, { params, signal });
        const users = data.list.map(transformParticipantDtoToHandRaisingParticipant);
        // `page` is the number that was asked for, while `size` and `totalCount` come from the
        // answer.
        return { page, size: data.size, totalCount: data.totalCount, users };
      },
      initialPageParam: 1,
      getNextPageParam: getNextPageParamDefault,
    }),
};
