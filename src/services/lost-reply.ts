export { isReplyLost } from './backend-error';
