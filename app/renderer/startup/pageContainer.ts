import { Container } from '../../shared/container';
import { bindTargets, TYPES } from '../../shared/targets';
import { log } from '../core/logging';

/** The targets and the logger, under the identifiers that the host and the small pages use too. */
export function createPageContainer(): Container {
  const pageContainer = new Container();
  bindTargets(pageContainer, 'web');
  pageContainer.bind(TYPES.Logger).toConstant(log);
  return pageContainer;
}
