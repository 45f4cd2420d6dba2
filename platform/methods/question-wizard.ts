import type { QuestionWizardMethods } from '../../model/contract/question-wizard';
import { PlatformError } from '../../model/ddp/messages';
import { hasValidCardSaved } from '../../model/rules/payments';
import { reducedPrice } from '../../model/rules/bill';
import { FlagTypes } from '../../model/tables/feature-flags';
import { isFlagOn } from '../data/flags';
import { Handlers, requireRole, requireUser } from '../ddp/handlers';
import { askQuestion } from '../questions/ask';
import { codeNamed, codeObstacle, worthOf } from '../questions/codes';
import { requestConsultation } from '../questions/consultation';
import { recordPayment } from '../questions/payment';

export const questionWizardMethods = {
  checkScheduledEventsActive: (call) => isFlagOn(call, FlagTypes.SCHEDULED_EVENTS),
  canUseCode(call, code, _userId, doctorId, isFollowUp, _price) {
    const purpose = { userId: requireUser(call)._id, doctorId, isFollowUp: !!isFollowUp };
    const obstacle = codeObstacle(call, String(code), purpose);
    if (obstacle && obstacle !== 'unknown') throw new PlatformError(obstacle);
    return !obstacle;
  },
  getNewPrice(call, text, currentPrice) {
    requireUser(call);
    const code = codeNamed(call, String(text));
    return code ? reducedPrice(currentPrice, worthOf(call, code)) : currentPrice;
  },
  createQuestion(call, form, doctorId, parentId, _parentIndex, origin, source, saveCard, userEnv) {
    const patient = requireRole(call, 'patient');
    const request = { form, doctorId, parentId, source, userEnv };
    const isConsultation = 'voiceOrVideo' in Object(form);
    const question = (isConsultation ? requestConsultation : askQuestion)(call, patient, request);
    const { _id: questionId, type } = question;
    if (!type?.price) {
      recordPayment(call, questionId);
      return {
        questionId,
        freeQuestion: true,
        freeAnswer: !!call.users.get(doctorId)?.doctorProfile?.freeAnswer,
      };
    }
    return {
      mobilpay: call.cardProcessor.begin(question, origin, !!saveCard),
      hasToken: hasValidCardSaved(patient, call.now()),
    };
  },
} satisfies Handlers<QuestionWizardMethods>;
