/*
 * Fetches a conference's raised hands and its statistics, and passes each answer through the
 * contract of its own schema. The three calls have the same shape: a path with the conference's
 * id, a GET through the private client, then the contract.
 */
import type { AxiosRequestConfig } from 'axios';
import { privateV2ApiClient, responseContract } from '../../connection/http';
import { safePath } from '../../connection/rest';
import { ConferenceParticipantsHandRaisingDtoSchema } from './handRaisingSchemas';
import { ConferenceParticipantsStatisticsDtoSchema, ConferenceStatisticsDtoSchema } from './statisticsSchemas';

/** Only sends and validates: keys, caching and client forms belong to the query objects. */
export const conferenceApi = {
  // `request` goes to the client as it is. The list query uses it to hand over its page parameters
  // and its abort signal.
  conferenceHandRaisingQuery: (conferenceId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient
      .get(safePath`conference/${conferenceId}/handRaising`, request)
      .then(responseContract(ConferenceParticipantsHandRaisingDtoSchema)),

  conferenceStatisticsQuery: (conferenceId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient
      .get(safePath`conference/${conferenceId}/statistics`, request)
      .then(responseContract(ConferenceStatisticsDtoSchema)),

  // Per participant, hence a path and a schema different from those of the conference's own
  // statistics.
  conferenceParticipantsStatisticsQuery: (conferenceId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient
      .get(safePath`conference/${conferenceId}/participants/statistics`, request)
      .then(responseContract(ConferenceParticipantsStatisticsDtoSchema)),
};
