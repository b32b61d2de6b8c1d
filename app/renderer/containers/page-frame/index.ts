export { ProjectTemplate } from './ProjectTemplate';
