/*
 * Builds the container that small pages get by default, with the renderer's targets and the
 * logger.
 */
import { Container } from '../../../shared/container';
import { bindTargets, TYPES } from '../../../shared/targets';
import { log } from '../../core/logging';

export const smallPageContainer = new Container();
bindTargets(smallPageContainer, 'renderer');
smallPageContainer.bind(TYPES.Logger).toConstant(log);
